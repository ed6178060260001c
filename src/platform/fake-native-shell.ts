// For tests: plays the Android shell on the far side of the native bridge.

type NativeMethod = (options: never) => unknown;
type Listener = { plugin: string; eventName: string; notify: (event: unknown) => void };

export interface FakeNativeShell {
  /** The methods by plugin; a test may replace them at any time. */
  plugins: Record<string, Record<string, NativeMethod>>;
  emit: (plugin: string, eventName: string, event: unknown) => void;
  listenerCount: (plugin: string, eventName: string) => number;
  /** From now on the page runs in a plain browser. */
  leave: () => void;
}

/** Start it before anything loads a plugin: a plugin looks for its native side once, when it registers. */
export function startFakeNativeShell(plugins: FakeNativeShell['plugins']): FakeNativeShell {
  const listeners = new Map<string, Listener>();
  let listenerNumber = 0;

  const call = async (plugin: string, method: string, options: unknown) => {
    const implementation = plugins[plugin]?.[method];
    if (!implementation) throw new Error(`The fake shell has no ${plugin}.${method}.`);
    return await implementation(options as never);
  };

  const listen = async (
    plugin: string,
    method: string,
    options: { eventName: string; callbackId?: string },
    notify: Listener['notify'],
  ) => {
    if (method === 'removeListener') return listeners.delete(options.callbackId ?? '');
    listenerNumber += 1;
    listeners.set(String(listenerNumber), { plugin, eventName: options.eventName, notify });
    return String(listenerNumber);
  };

  const listenersOf = (plugin: string, eventName: string) =>
    [...listeners.values()].filter(
      (listener) => listener.plugin === plugin && listener.eventName === eventName,
    );

  const page = globalThis as { androidBridge?: object; Capacitor?: object };
  page.androidBridge = {};
  page.Capacitor = Object.assign(page.Capacitor ?? {}, {
    PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
      name,
      methods: [
        ...Object.keys(methods).map((method) => ({ name: method, rtype: 'promise' })),
        { name: 'addListener', rtype: 'callback' },
        { name: 'removeListener', rtype: 'callback' },
      ],
    })),
    nativePromise: call,
    nativeCallback: listen,
  });

  return {
    plugins,
    emit: (plugin, eventName, event) => {
      for (const listener of listenersOf(plugin, eventName)) listener.notify(event);
    },
    listenerCount: (plugin, eventName) => listenersOf(plugin, eventName).length,
    leave: () => {
      delete page.androidBridge;
    },
  };
}
