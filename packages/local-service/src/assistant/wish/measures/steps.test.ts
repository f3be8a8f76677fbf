import { expect, test } from 'vitest'

import { isAsWanted } from '../../../choosing/index.ts'
import { lengthToldIn } from '../../../requests/index.ts'
import { lengthMsAfter } from './steps.ts'

test.each([9, 13, 17, 18, 22, 28.8, 31, 47, 90])(
  'a clip of %d seconds that is to be a bit shorter or longer can not stay as it is',
  (seconds) => {
    for (const step of ['less', 'more'] as const) {
      const ms = lengthMsAfter(step, seconds * 1_000, true)!
      const told = lengthToldIn(`about ${ms / 1_000} seconds`)!
      expect(isAsWanted(seconds * 1_000, told)).toBe(false)
    }
  },
)
