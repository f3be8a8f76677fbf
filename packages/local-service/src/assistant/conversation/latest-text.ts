import type { Message } from './conversation-shelf.ts'

export const PROJECT_HEADER = /^About «[^\n]*» \(project ([^\s,()]+), version (\d+)\):\n/

/** What the person has written last; nothing if they only sent files. */
export function latestTextIn(messages: Message[]): string {
  const parts = messages.findLast(({ role }) => role === 'USER')?.parts ?? []
  return parts
    .map((part) => (part.type === 'text' ? part.text : ''))
    .join('\n')
    .trim()
}

/** What a conversation is called by: its first words, without the project that they speak of. */
export const withoutProject = (text: string): string => text.replace(PROJECT_HEADER, '')
