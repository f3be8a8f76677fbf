/** Work between two pauses. */
const WORK_MS = 10

/** After everything that already waits for the thread; timers would add 4 ms each. */
export const nextTask = (): Promise<void> =>
  new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.addEventListener('message', () => {
      port1.close()
      resolve()
    })
    port1.start()
    port2.postMessage(undefined)
  })

/**
 * Lets the page draw and answer in the middle of long work: to be asked after each small piece of
 * it, gives a pause to wait for whenever one is due.
 */
export const createPauses = (): (() => Promise<void> | undefined) => {
  let workingSince = performance.now()
  return () => {
    if (performance.now() - workingSince < WORK_MS) return undefined
    return nextTask().then(() => {
      workingSince = performance.now()
    })
  }
}
