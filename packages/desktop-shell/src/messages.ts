import type { MessageEvent, Messages } from './platform.ts'

export type MessageHandlers = Messages & {
  invoke(channel: string, event: MessageEvent, args: readonly unknown[]): Promise<unknown>
  synchronousAnswers(): Record<string, unknown>
}

export const createMessages = (): MessageHandlers => {
  const handlers = new Map<string, Parameters<Messages['handle']>[1]>()
  const answers = new Map<string, () => unknown>()
  return {
    handle(channel, handler) {
      if (handlers.has(channel)) throw new Error(`${channel} has a handler already`)
      handlers.set(channel, handler)
    },
    answerSynchronously: (channel, answer) => void answers.set(channel, answer),
    async invoke(channel, event, args) {
      const handler = handlers.get(channel)
      if (!handler) throw new Error(`Nothing answers ${channel}`)
      return handler(event, args)
    },
    synchronousAnswers: () =>
      Object.fromEntries([...answers].map(([channel, answer]) => [channel, answer()])),
  }
}
