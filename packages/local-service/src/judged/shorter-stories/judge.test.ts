import { expect, test } from 'vitest'

import { sharesIn } from './judge.ts'

test.each(['judged.txt', 'aside.txt'])('what gets shorter in %s still makes sense', (file) => {
  const { kept, lacking } = sharesIn(file)
  expect(kept).toBeGreaterThan(0.64)
  expect(lacking).toBeLessThan(0.2)
})
