/*
 * Follows a title into the next message, which may replace it with another name or take it back.
 */
import { expect, test } from 'vitest'

import { BAKERS, finishedClips } from '../testing/finished-clips.ts'
import { withText } from '../text-wish.ts'

const { made, facts } = finishedClips(BAKERS)

test('whoever names a clip and then writes only another name means that one', () => {
  const named = withText(made, 'call the roof one “Cake”', facts)
  // This is read as “Call clip 2 “Like cake””, since the roof is at place 1 counted from zero.
  // Without a title just given, as below, the message stays as it is.
  const again = withText(named, 'no, better "Like cake"', facts)
  expect(again.titled?.titles).toMatchObject([{ projectId: 'roof', title: 'Like cake' }])
  expect(withText(made, 'no, better "Like cake"', facts).titled).toBeUndefined()
})

test('“undo that” takes a title back as the button does', () => {
  const titles = [{ projectId: 'roof', title: 'The roof' }]
  const options = [{ reply: 'Undo', titles }]
  const undone = withText({ ...made, options }, 'oh no, undo that please', facts)
  expect(undone.titled).toMatchObject({ titles, isBack: true })
})
