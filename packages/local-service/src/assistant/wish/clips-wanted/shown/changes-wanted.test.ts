import { expect, test } from 'vitest'

import { lengthToldIn } from '../../../../requests/index.ts'
import { clipsShowing } from '../../testing/clips-showing.ts'
import { withText } from '../../text-wish.ts'

const { made, facts } = clipsShowing({ ring: [0, 2], roof: [4, 6] })

test.each([
  ['the ring one is too short, bring the trumpet story', 'longer'],
  ['the ring one is too long, bring the trumpet story', 'shorter'],
])('“%s” makes no clip the opposite', (text, wanted) => {
  const { clips = [] } = withText(made, text, facts)
  const [lengthMs] = facts.resultsOf(['ring']).lengthsMs!
  const changed = clips.flatMap(({ projectId, lasting }) =>
    lasting ? [[projectId, lengthToldIn(lasting)!.bestMs > lengthMs! ? 'longer' : 'shorter']] : [],
  )
  expect(changed).toEqual([['ring', wanted]])
})
