import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { Slider, SliderThumb, SliderTrack } from './slider.tsx'

test('a slider reports each change and its end, and rings only for the keyboard', async () => {
  const commit = vi.fn()
  function Volume() {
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
