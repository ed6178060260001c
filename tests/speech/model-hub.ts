import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { buildTinySpeechModel } from './tiny-model';

export interface ModelHub {
  url: string;
  /** While it is not, every file breaks off in the middle. */
  setReachable: (isReachable: boolean) => void;
  close: () => void;
}

/** Serves the tiny model under any name and revision, as the public hub does the real one. */
export async function startModelHub(): Promise<ModelHub> {
  const files = buildTinySpeechModel();
  let isReachable = true;
  const server = createServer((request, response) => {
    const path = (request.url ?? '').replace(/\?.*$/, '').replace(/^.*\/resolve\/[^/]+\//, '');
    const file = files.get(path);
    response.setHeader('Access-Control-Allow-Origin', '*');
    response.setHeader('Access-Control-Expose-Headers', '*');
    if (!file) return response.writeHead(404).end();
    response.setHeader('Content-Length', file.length);
    if (request.method === 'HEAD') return response.end();
    if (isReachable) return response.end(file);
    response.write(file.subarray(0, file.length / 2), () => response.destroy());
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    setReachable: (next) => {
      isReachable = next;
    },
    close: () => server.close(),
  };
}
