import { expect, test } from 'vitest'

import { lengthToldIn } from '../../../requests/index.ts'
import { lengthMsAfter } from './steps.ts'

test.each([9, 13, 17, 18, 22, 28.8, 31, 47, 90])(
  'a clip of %d seconds that is to be a bit shorter can not stay as it is',
  (seconds) => {
    const ms = lengthMsAfter('less', seconds * 1_000, true)!
    expect(lengthToldIn(`about ${ms / 1_000} seconds`)!.mostMs).toBeLessThan(
      (seconds - 0.5) * 1_000,
    )
  },
)
