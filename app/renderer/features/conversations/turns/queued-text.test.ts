/*
 * Tests how waiting texts are folded into one message, and how project headers are written, read
 * back and removed. The first test passes each list through appendQueuedText, one text at a time
 * and starting from null, and compares the resulting parts.
 */
import { expect, test } from 'vitest'

import type { OutgoingMessage } from '../../../foundation/api/index.ts'
import { projectHeaderOf, withoutProjectHeaders, withProjectHeader } from './project-header.ts'
import { appendQueuedText } from './queued-text.ts'

/**
 * The title doubles as the project id, so Boat and Quay are different projects while the revision
 * can vary within one.
 */
const about = (title: string, revision: number, text: string) =>
  withProjectHeader({ title, projectId: title, revision }, text)

test.each([
  [['Clips', 'Short ones'], ['Clips\nShort ones']],
  [
    [about('Boat', 1, 'No music'), about('Boat', 2, 'Shorter\nand louder')],
    [about('Boat', 2, 'No music\nShorter\nand louder')],
  ],
  [
    [
      'Clips',
      about('Boat', 1, 'No music'),
      about('Quay', 4, 'Shorter'),
      about('Quay', 4, 'Louder'),
    ],
    ['Clips', about('Boat', 1, 'No music'), about('Quay', 4, 'Shorter\nLouder')],
  ],
])('texts that wait together are one message, by what they are about: %j', (texts, parts) => {
  const queued = texts.reduce<OutgoingMessage | null>(appendQueuedText, null)
  expect(queued).toMatchObject({
    parts: parts.map((text) => ({ type: 'text', text })),
    reply: true,
  })
})

test('a project header is read back whatever the title holds, and leaves the words as they were', () => {
  // The title holds the header's own delimiters and a line break, which comes back as a space
  // because a header is one line.
  const project = { title: 'A «b»\n(c)', projectId: 'p1', revision: 3 }
  const text = withProjectHeader(project, 'No music\nplease')
  expect(projectHeaderOf(text)).toEqual({
    title: 'A «b» (c)',
    projectId: 'p1',
    text: 'No music\nplease',
  })
  expect(projectHeaderOf('About «x»')).toBeNull()
  expect(withoutProjectHeaders(`Clips\n${text}\n${text}`)).toBe(
    'Clips\nNo music\nplease\nNo music\nplease',
  )
})
