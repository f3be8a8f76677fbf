/*
 * Runs the slider in a real browser, since both tests depend on computed styles and measured
 * boxes. The first drives one controlled slider by pointer and then by key, so its steps must stay
 * in order; the second measures the fill for fixed ranges.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { Slider, SliderThumb, SliderTrack } from './slider.tsx'

test('a slider reports each change and its end, and rings only for the keyboard', async () => {
  const commit = vi.fn()
  function Volume() {
    // Held in state so the controlled slider can move: ArrowRight adds the default step, 50 to 51.
    const [values, setValues] = useState<readonly number[]>([50])
    return (
      <div className="w-100 p-4">
        <Slider aria-label="Volume" value={values} onValueChange={setValues} onValueCommit={commit}>
          <SliderTrack />
          <SliderThumb data-testid="thumb" />
        </Slider>
      </div>
    )
  }
  mount(<Volume />)
  const thumb = page.getByTestId('thumb')
  // A function, so each call reads the style afresh and expect.poll can retry it.
  const outline = () => getComputedStyle(thumb.element()).outlineStyle
  const slider = page.getByRole('slider', { name: 'Volume' })

  await thumb.click()
  await expect.element(slider).toHaveFocus()
  expect(outline()).toBe('none')
  await userEvent.keyboard('{ArrowRight}')
  await expect.element(slider).toHaveValue('51')
  expect(commit).toHaveBeenLastCalledWith([51])
  await expect.poll(outline).toBe('solid')
})

// For -0.5 between -1 and 3, one unit is 25% of the track, so the fill runs from 12.5% to zero's
// place at 25%.
test.each([
  { value: 40, min: 0, max: 100, filled: [0, 40] },
  { value: 1, min: -1, max: 1, filled: [50, 100] },
  { value: 0, min: -1, max: 1, filled: [50, 50] },
  { value: -0.5, min: -1, max: 3, filled: [12.5, 25] },
])('$value between $min and $max fills the track from its zero', ({ value, filled, ...range }) => {
  mount(
    <Slider aria-label="Exposure" value={[value]} step={0.1} {...range}>
      <SliderTrack data-testid="track" />
      <SliderThumb />
    </Slider>,
  )
  const track = page.getByTestId('track').element()
  const { left, width } = track.getBoundingClientRect()
  const fill = track.firstElementChild!.getBoundingClientRect()
  const percentAt = (x: number) => ((x - left) / width) * 100
  // Zero digits of precision tolerate a difference below half a percentage point, which absorbs
  // pixel rounding.
  expect(percentAt(fill.left)).toBeCloseTo(filled[0]!, 0)
  expect(percentAt(fill.right)).toBeCloseTo(filled[1]!, 0)
})
