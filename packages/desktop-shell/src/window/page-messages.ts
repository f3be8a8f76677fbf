/*
 * Carries calls from scripts in the page to the application, and replies and events back. The page
 * calls a binding with JSON text; the message is parsed, its addresses are translated and it is
 * handed to the matching option. A call is first completed with the bytes and files that travelled
 * separately, and its outcome returns to the context it came from under the same id. Events go to
 * the main document instead.
 */
import { type DebuggingSession, pathsOfFiles } from '../chromium/index.ts'
import { PageFile } from '../page-file.ts'
import type {
  IncomingBytes,
  PageAddresses,
  PageMessage,
  PropertyNames,
  ShellMessage,
} from '../page/index.ts'
import type { MessageEvent } from '../platform.ts'
import type { PageFrames } from './page-frames.ts'

export type PageMessagesOptions = PropertyNames & {
  session: DebuggingSession
  frames: PageFrames
  addresses: PageAddresses
  incomingBytes: IncomingBytes
  invoke(
    channel: string,
    senderFrame: MessageEvent['senderFrame'],
    args: readonly unknown[],
  ): Promise<unknown>
  navigate(url: string): void
  requestWindow(url: string): void
  noteVisibility(isVisible: boolean): void
  leaveFullScreen(): void
  close(): void
}

export type PageMessages = {
  send(channel: string, payload: unknown): void
}

const messageOf = (error: unknown): string =>
  error instanceof Error ? error.message : String(error)

/** Carries messages between the window's document and the main process. */
export const connectPageMessages = (options: PageMessagesOptions): PageMessages => {
  const { session, frames, addresses, incomingBytes, bindingName, receiverName } = options

  // Serves as replacer and as reviver for JSON, so strings at any depth are translated, while
  // property names stay as they are.
  const translate = (change: (url: string) => string) => (_key: string, value: unknown) =>
    typeof value === 'string' ? change(value) : value

  // The text travels as an argument and is not pasted into the function's source, so its content
  // needs no escaping. Without a context there is no document to tell, and the message is dropped.
  const tell = (context: number | undefined, message: ShellMessage): void => {
    if (context === undefined) return
    const text = JSON.stringify(message, translate(addresses.toBrowser))
    session
      .send('Runtime.callFunctionOn', {
        executionContextId: context,
        functionDeclaration: `function (text) { ${receiverName}.receive(text) }`,
        arguments: [{ value: text }],
      })
      // A document that has gone needs no answer.
      .catch(() => {})
  }

  const answer = async (context: number, id: number, work: () => Promise<unknown>) => {
    try {
      // The reply is sent inside the try block, so a value that JSON cannot hold, such as a
      // bigint, also reaches the page as a failure and does not leave its call open.
      tell(context, { kind: 'reply', id, value: await work() })
    } catch (error) {
      tell(context, { kind: 'failure', id, message: messageOf(error) })
    }
  }

  const takeFiles = async (context: number, list: number): Promise<PageFile[]> => {
    // The conversion makes sure that just a number gets into the expression, whatever the page has
    // sent.
    const expression = `${receiverName}.takeFiles(${Number(list)})`
    const paths = await pathsOfFiles(session, expression, { contextId: context })
    return paths.map((path) => new PageFile(path))
  }

  const invoke = async (
    context: number,
    { channel, args, bytes, files }: Extract<PageMessage, { kind: 'invoke' }>,
  ): Promise<unknown> => {
    // Read before the first await, because the frame may move to another address while bytes and
    // files are fetched, and the sender is the document that made the call.
    const url = frames.urlOfContext(context)
    const completeArgs = [...args]
    // Each entry names the position it fills: index 1 replaces the second argument. The copy above
    // leaves the message itself unchanged.
    for (const { index, token } of bytes) completeArgs[index] = await incomingBytes.take(token)
    for (const { index, list } of files) completeArgs[index] = await takeFiles(context, list)
    const sender = url === undefined ? undefined : { url: addresses.fromBrowser(url) }
    return options.invoke(channel, sender, completeArgs)
  }

  const receive = (context: number, message: PageMessage): void => {
    if (message.kind === 'invoke') {
      // Calls are not awaited here, so a slow one does not hold up the next. Replies may therefore
      // overtake each other, and the id tells the page which call is meant.
      void answer(context, message.id, () => invoke(context, message))
    } else if (message.kind === 'navigation') options.navigate(message.url)
    else if (message.kind === 'visibility') options.noteVisibility(message.isVisible)
    else if (message.kind === 'leave-full-screen') options.leaveFullScreen()
    else if (message.kind === 'close') options.close()
    else options.requestWindow(message.url)
  }

  session.on<{ name: string; payload: string; executionContextId: number }>(
    'Runtime.bindingCalled',
    ({ name, payload, executionContextId }) => {
      // The event is raised for every binding of the session, and others may not carry JSON.
      if (name !== bindingName) return
      const message = JSON.parse(payload, translate(addresses.fromBrowser)) as PageMessage
      receive(executionContextId, message)
    },
  )

  return {
    send: (channel, payload) => tell(frames.mainContext(), { kind: 'event', channel, payload }),
  }
}
