import { image, project } from '@kavrix/editor-document/testing'
import { expect, test, vi } from 'vitest'

import { mountTimeline } from '../testing/mount-timeline.tsx'

test('the playhead keeps its place in time in the very frame in which the view follows it', async () => {
  const timeline = await mountTimeline(project({ main: [image('a', 0, 30)] }))
  const { editor, scroller, find } = timeline
  const observed = vi.spyOn(editor, 'getObservation')
  const drawnAt = async (time: number) => {
    observed.mockReturnValue({ ...editor.getState(), time, playing: true })
    await editor.play()
    const { left, width } = find('[data-playhead]').getBoundingClientRect()
    const x = left + width / 2 - scroller.getBoundingClientRect().left
    return [scroller.scrollLeft, (x + scroller.scrollLeft) / 100]
  }
  expect(await drawnAt(6)).toEqual([0, 6])
  expect(await drawnAt(7)).toEqual([300, 7])
})
