/** A phone without space: writes seem to succeed, and then their transaction ends with the browser's error. */
export function fillStorage(): { makeRoom: () => void } {
  const { put, add } = IDBObjectStore.prototype;
  const failing = (write: typeof put): typeof put =>
    function (this: IDBObjectStore, ...values) {
      const request = write.apply(this, values);
      const { transaction } = this;
      request.addEventListener('success', () => {
        Object.defineProperty(transaction, 'error', { value: new DOMException('', 'QuotaExceededError') });
        transaction.abort();
      });
      return request;
    };
  Object.assign(IDBObjectStore.prototype, { put: failing(put), add: failing(add) });
  return { makeRoom: () => Object.assign(IDBObjectStore.prototype, { put, add }) };
}
