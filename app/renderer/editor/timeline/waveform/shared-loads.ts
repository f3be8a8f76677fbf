type Load<Value> = { result: Promise<Value>; value?: Value; users: number; stop: AbortController }

/** Loads that callers share by key. One stops when nobody waits for it; a failed one is forgotten. */
export function createSharedLoads<Value>(capacity: number) {
  const loads = new Map<string, Load<Value>>()

  function forget(key: string, load: Load<Value>): void {
    if (loads.get(key) === load) loads.delete(key)
  }

  function begin(key: string, start: (signal: AbortSignal) => Promise<Value>): Load<Value> {
    const stop = new AbortController()
    const load: Load<Value> = { result: start(stop.signal), users: 0, stop }
    load.result.then(
      (value) => (load.value = value),
      () => forget(key, load),
    )
    return load
  }

  function take(key: string, start: (signal: AbortSignal) => Promise<Value>) {
    const load = loads.get(key) ?? begin(key, start)
    load.users++
    loads.delete(key)
    loads.set(key, load)
    if (loads.size > capacity) {
      const oldest = [...loads].find(([, { users }]) => users === 0)
      if (oldest) forget(...oldest)
    }
    function release(): void {
      load.users--
      // A clip that moves to another row lets go and takes hold again within one render.
      queueMicrotask(() => {
        if (load.users > 0 || load.value !== undefined) return
        forget(key, load)
        load.stop.abort()
      })
    }
    return { result: load.result, release }
  }

  return { take, peek: (key: string) => loads.get(key)?.value }
}
