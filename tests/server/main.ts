import { startTestServer } from './server';

const { url, business } = await startTestServer({ port: 8443 });
console.log(`The stand-in server answers at ${url}. Open that address once and accept its certificate.`);
for (const { role, email, password } of business.members)
  console.log(`${role.padEnd(7)} ${email}  ${password}`);
