/*
 * Mounts the button in a browser and checks its loading state, both as a button of its own and
 * slotted onto a link. The first test takes one element from idle to loading and back, so that its
 * width, focus and handlers can be compared.
 */
import { describe, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { Button } from './button.tsx'

describe('a loading button', () => {
  test('keeps its width and its focus, and answers to nothing', async () => {
    const handler = vi.fn()
    // Without preventDefault the last click would really submit the form and navigate the test
    // page.
    const submit = vi.fn((event: Event) => event.preventDefault())
    const button = (isLoading: boolean) => (
      <form onSubmit={(event) => submit(event.nativeEvent)}>
        <Button type="submit" isLoading={isLoading} onClick={handler} onKeyDown={handler}>
          Export video
        </Button>
      </form>
    )
    const { container, update } = mount(button(false))
    const element = container.querySelector('button')!
    const idleWidth = element.offsetWidth
    element.focus()

    update(button(true))
    expect(element.offsetWidth).toBe(idleWidth)
    expect(document.activeElement).toBe(element)
    // Enter on a focused submit button makes the browser fire a click, so preventing the click
    // stops the keyboard as well.
    await userEvent.keyboard('{Enter}')
    element.click()
    expect(handler).not.toHaveBeenCalled()
    expect(submit).not.toHaveBeenCalled()
    // A natively disabled button cannot take focus, so loading must not set the attribute.
    expect(element.disabled).toBe(false)

    update(button(false))
    element.click()
    expect(submit).toHaveBeenCalledOnce()
  })

  test('shows its spinner inside the element it is slotted onto', () => {
    const { container } = mount(
      <Button asChild isLoading loadingText="Opening…">
        <a href="#clip">Open</a>
      </Button>,
    )
    expect(container.querySelector('a')!.textContent).toBe('Opening…')
    expect(container.querySelector('button')).toBeNull()
  })
})
