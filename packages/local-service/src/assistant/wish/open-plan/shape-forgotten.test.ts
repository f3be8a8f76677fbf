import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'
import type { Wish } from '../wish.ts'

const { made, facts } = finishedClips(BAKERS)

function after(...texts: string[]): string[] {
  const answered = (wish: Wish): Wish => ({ ...wish, open: undefined, latest: undefined })
  const plan = texts.reduce((wish, text) => answered(withText(wish, text, facts)), made)
  return plan.clips!.map(({ projectId, becomes }) => `${projectId} ${becomes}`)
}

test.each(['forget the square', 'actually no square one please', 'ok skip the square version'])(
  'after “%s” a plan lacks no other order',
  (text) => {
    const order = 'the ring one in square too, and the roof one shorter'
    expect(after(order)).toEqual(['ring changed', 'roof changed'])
    expect(after(order, text)).toEqual(['ring kept', 'roof changed'])
  },
)
