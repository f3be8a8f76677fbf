import { once } from 'node:events'

export type UndrivenPage = { evaluate(expression: string): Promise<unknown> }

type Target = { type: string; webSocketDebuggerUrl: string }
type Answer = { result: { result: { value?: unknown } } }

/** A driver pretends that its page has the focus, and the browser then keeps full screen in the window. */
export const connectWithoutDriver = async (port: string): Promise<UndrivenPage> => {
  const targets = (await (await fetch(`http://127.0.0.1:${port}/json`)).json()) as Target[]
  const socket = new WebSocket(targets.find(({ type }) => type === 'page')!.webSocketDebuggerUrl)
  await once(socket, 'open')
  return {
    async evaluate(expression) {
      const params = { expression, userGesture: true, awaitPromise: true, returnByValue: true }
      socket.send(JSON.stringify({ id: 1, method: 'Runtime.evaluate', params }))
      const [{ data }] = (await once(socket, 'message')) as [{ data: string }]
      return (JSON.parse(data) as Answer).result.result.value
    },
  }
}
