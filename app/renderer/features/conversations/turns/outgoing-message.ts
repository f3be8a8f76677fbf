/*
 * Builds text messages that ask for a reply, and reads the text of a message back by joining its
 * text parts with line breaks.
 */
import type { OutgoingMessage } from '../../../foundation/api/index.ts'

export const newClientMessageId = (): string => crypto.randomUUID()

export function textOfMessage({ parts }: OutgoingMessage): string {
  return parts.flatMap((part) => (part.type === 'text' ? part.text : [])).join('\n')
}

export function textMessageOf(
  text: string,
  clientMessageId = newClientMessageId(),
): OutgoingMessage {
  return { clientMessageId, parts: [{ type: 'text', text }], reply: true }
}
