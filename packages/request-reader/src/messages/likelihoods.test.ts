import { expect, test } from 'vitest'

import { keepReadings, readingsSoFar } from './likelihoods.ts'

test('a conversation of a thousand messages is not read anew with each of them', () => {
  const reading = { acts: [], marks: [], openings: [], planned: [] }
  for (let message = 0; message < 1_000; message++)
    keepReadings(new Map([[`message ${message}`, reading]]))
  expect(readingsSoFar().has('message 0')).toBe(true)
})
