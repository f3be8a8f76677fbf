import { expect, test } from 'vitest'

import { sharesIn } from './judge.ts'

test.each(['judged.txt', 'aside.txt'])('what gets shorter in %s keeps its point', (file) => {
  const { kept, lacking, pointed } = sharesIn(file)
  expect(kept).toBeGreaterThan(0.72)
  expect(lacking).toBeLessThan(0.2)
  expect(pointed).toBeGreaterThan(0.62)
})
