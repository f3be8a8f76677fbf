import { expect, test } from 'vitest'

import { storedTypical } from './typical-questions.ts'

test('the meanings of the typical questions are stored as they are asked now', () => {
  expect(storedTypical(), 'run `node store-typical.ts` in this folder').toBeDefined()
})
