const TICK_SCRIPT = `let timer
onmessage = ({ data }) => {
  clearInterval(timer)
  if (data.fps > 0) timer = setInterval(() => postMessage(0), 1000 / data.fps)
}`

let scriptUrl: string | undefined

/**
 * A clock that keeps its pace while the window is hidden and animation frames stop. Post it
 * `{ fps }`; 0 stops the ticks.
 */
export function createTickWorker(): Worker {
  scriptUrl ??= URL.createObjectURL(new Blob([TICK_SCRIPT], { type: 'text/javascript' }))
  return new Worker(scriptUrl)
}
