import type { OutgoingMessage } from '../../../foundation/api/index.ts'
import { newClientMessageId } from './outgoing-message.ts'
import { projectHeaderOf } from './project-header.ts'

/** Null for texts that are not about the same project. */
function joinedText(earlier: string, text: string): string | null {
  const before = projectHeaderOf(earlier)
  const added = projectHeaderOf(text)
  if (before?.projectId !== added?.projectId) return null
  if (!before || !added) return `${earlier}\n${text}`
  // The later header names the version that the person has seen last.
  const header = text.slice(0, text.length - added.text.length)
  return `${header}${before.text}\n${added.text}`
}

/** One message for all that waits. A text about another project is a part of its own in it. */
export function appendQueuedText(queued: OutgoingMessage | null, text: string): OutgoingMessage {
  const earlier = queued?.parts ?? []
  const last = earlier.at(-1)
  const joined = last?.type === 'text' ? joinedText(last.text, text) : null
  const others = joined === null ? earlier : earlier.slice(0, -1)
  return {
    clientMessageId: newClientMessageId(),
    parts: [...others, { type: 'text', text: joined ?? text }],
    reply: true,
  }
}
