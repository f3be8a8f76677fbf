import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import { expect, test } from 'vitest'

import { documentFactsOf } from './document-facts.ts'

test('a hidden row does not make a project longer', () => {
  const clipsOf = (seconds: number) => [
    { startTicks: 0, durationTicks: seconds * TICKS_PER_SECOND },
  ]
  const layers = [{ clips: clipsOf(30) }, { hidden: true, clips: clipsOf(603) }]
  const project = { display: { width: 1080, height: 1920 }, timeline: { layers } }
  const text = JSON.stringify({ format: 'kavrix-editor', project })
  expect(documentFactsOf(text).durationMs).toBe(30_000)
})
