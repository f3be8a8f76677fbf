import { expect, test } from 'vitest'

import { lengthToldIn } from '../../../../requests/index.ts'
import { clipsShowing, SAID } from '../../testing/clips-showing.ts'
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

test.each([
  'the ring one in 12 seconds without losing the drawer',
  'make the ring one 12 seconds, but keep the drawer',
])('%j keeps what it names', (text) => {
  const whole = clipsShowing({ ring: [0, 3], roof: [4, 6] })
  const [{ cut } = {}] = withText(whole.made, text, whole.facts).clips ?? []
  expect(cut?.parts.at(-1)).toMatchObject({ endMs: SAID[3]!.endMs })
})

test.each([
  'could the ring one be half as long',
  'could the ring one go down to its best bit, and one about the trumpet as well',
  'the ring one boiled down to its funniest part',
  'cut the ring one down to the very best moment please',
])('“%s” leaves half of a clip', (text) => {
  const [{ lasting } = {}] = withText(made, text, facts).clips ?? []
  const [lengthMs] = facts.resultsOf(['ring']).lengthsMs!
  expect(lengthToldIn(lasting!)?.bestMs).toBe(lengthMs! / 2)
})

test.each(['make the ring one as short as the roof one', 'the ring the same length as the roof'])(
  '“%s” leaves as much as the other clip shows',
  (text) => {
    const other = clipsShowing({ ring: [0, 3], roof: [4, 5] })
    const { clips = [] } = withText(other.made, text, other.facts)
    const [lengthMs] = other.facts.resultsOf(['roof']).lengthsMs!
    const lengths = clips.map(({ lasting }) => lasting && lengthToldIn(lasting)!.bestMs)
    expect(lengths).toEqual([lengthMs, undefined])
  },
)

test.each([
  ['the ring one in square as well, but only half as long', 'shorter', 'same'],
  ['the roof one to 8 seconds, and the ring one in square as well', 'same', 'shorter'],
  ['the ring one a bit longer and square as well. the roof one to 8 seconds', 'longer', 'shorter'],
])('%j tells each clip its own length', (text, ...wanted) => {
  const { clips = [] } = withText(made, text, facts)
  const { lengthsMs } = facts.resultsOf(['ring', 'roof'])
  const lengths = ['ring', 'roof'].map((id, at) => {
    const { lasting } = clips.find(({ projectId }) => projectId === id)!
    if (!lasting) return 'same'
    return lengthToldIn(lasting)!.bestMs > lengthsMs![at]! ? 'longer' : 'shorter'
  })
  expect(lengths).toEqual(wanted)
})
