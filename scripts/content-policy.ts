import type { Plugin } from 'vite';

const devNonce = 'dev';

interface Hosts {
  server: string | undefined;
  liveUpdates: string | undefined;
  modelHub: string | undefined;
}

/**
 * Writes the content-security policy into the host page. Development has the same one, opened only for the
 * tool's own inline script and its socket, so that a violation shows at once.
 */
export function contentPolicy(hosts: Hosts): Plugin {
  let isServing = false;
  return {
    name: 'content-policy',
    config: (_config, { command }) => {
      isServing = command === 'serve';
      return isServing ? { html: { cspNonce: devNonce } } : {};
    },
    transformIndexHtml: () => [
      {
        tag: 'meta',
        attrs: { 'http-equiv': 'Content-Security-Policy', content: policy(hosts, isServing) },
        injectTo: 'head-prepend',
      },
    ],
  };
}

/** Selling by voice loads its model from here, and the hub sends the large files on to its own store. */
const publicModelHub = ['https://huggingface.co', 'https://*.hf.co'];

function policy({ server, liveUpdates, modelHub }: Hosts, isServing: boolean): string {
  const origins = [server, liveUpdates, modelHub].flatMap((address) =>
    address ? [new URL(address).origin] : [],
  );
  if (!modelHub) origins.push(...publicModelHub);
  const rules = {
    'default-src': ["'self'"],
    'script-src': ["'self'", "'wasm-unsafe-eval'", ...(isServing ? [`'nonce-${devNonce}'`] : [])],
    'style-src': ["'self'", "'unsafe-inline'"],
    'img-src': ["'self'", 'data:', 'blob:'],
    'font-src': ["'self'", 'data:'],
    'media-src': ["'self'", 'blob:'],
    'worker-src': ["'self'", 'blob:'],
    'manifest-src': ["'self'"],
    'connect-src': ["'self'", ...new Set(origins), ...(isServing ? ['ws:'] : [])],
    'form-action': ["'self'"],
    'base-uri': ["'none'"],
    'object-src': ["'none'"],
  };
  return Object.entries(rules)
    .map(([name, values]) => [name, ...values].join(' '))
    .join('; ');
}
