/*
 * Exercises the popover, menu, select and tooltip in a real browser, where position, focus and key
 * handling are those a user would get. Each test mounts one small tree, drives it by pointer or
 * keyboard, and waits with polling assertions, since panels open, move and leave over several
 * frames.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuTrigger,
  Popover,
  PopoverAnchor,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  Select,
  Tooltip,
  TooltipContent,
  TooltipTrigger,
} from '../index.ts'

// A fixed window size gives the panels the same room in each test, so collision handling cannot
// change where they land.
beforeEach(() => page.viewport(1024, 768))

test('a popover stands at its anchor and stays when an outside press is prevented', async () => {
  // A mock rather than a constant, so that one mounted popover can go through both the kept and
  // the closing case.
  const isKept = vi.fn(() => true)
  mount(
    <div className="p-20">
      <button type="button">Elsewhere</button>
      <Popover>
        <PopoverTrigger>Open</PopoverTrigger>
        <PopoverAnchor className="mt-40 w-40">Anchor</PopoverAnchor>
        <PopoverPortal>
          <PopoverContent
            data-testid="panel"
            matchTriggerWidth
            onInteractOutside={(interaction) => {
              if (isKept()) interaction.preventDefault()
            }}
          >
            Content
          </PopoverContent>
        </PopoverPortal>
      </Popover>
    </div>,
  )
  await page.getByRole('button', { name: 'Open' }).click()
  const panel = page.getByTestId('panel')
  const anchor = page.getByText('Anchor').element().getBoundingClientRect()
  // Polled because the panel is placed and scaled in after the click. The 8 is PopoverContent's
  // default sideOffset: an anchor ending at 300 puts the panel's top at 308, give or take half a
  // pixel.
  await expect
    .poll(() => panel.element().getBoundingClientRect().top)
    .toBeCloseTo(anchor.bottom + 8, 0)
  // offsetWidth ignores transforms, so the opening scale cannot falsify the width.
  expect((panel.element() as HTMLElement).offsetWidth).toBe(anchor.width)

  await page.getByText('Elsewhere').click()
  expect(isKept).toHaveBeenCalled()
  await expect.element(panel).toBeVisible()
  // With nothing preventing it, the same press now closes the popover, which holds its own open
  // state here.
  isKept.mockReturnValue(false)
  await page.getByText('Elsewhere').click()
  await expect.element(panel).not.toBeInTheDocument()
})

test('a menu runs its items by keyboard, and stays open for one that asks it to', async () => {
  const [keepOpen, choose] = [vi.fn((event: Event) => event.preventDefault()), vi.fn()]
  mount(
    <DropdownMenu>
      <DropdownMenuTrigger>Menu</DropdownMenuTrigger>
      <DropdownMenuContent>
        <DropdownMenuItem onSelect={(event) => keepOpen(event.nativeEvent)}>
          Add one
        </DropdownMenuItem>
        <DropdownMenuRadioGroup value="name" onValueChange={choose}>
          <DropdownMenuRadioItem value="name">By name</DropdownMenuRadioItem>
          <DropdownMenuRadioItem value="date">By date</DropdownMenuRadioItem>
        </DropdownMenuRadioGroup>
      </DropdownMenuContent>
    </DropdownMenu>,
  )
  await userEvent.tab()
  await userEvent.keyboard('{Enter}')
  // Waiting for focus matters: an Enter sent too early would still go to the trigger instead of
  // the item.
  await expect.element(page.getByRole('menuitem', { name: 'Add one' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  expect(keepOpen).toHaveBeenCalledOnce()
  await expect.element(page.getByRole('menu')).toBeVisible()
  // Focus is still on Add one, so the first arrow reaches By name and the second By date.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}')
  expect(choose).toHaveBeenCalledExactlyOnceWith('date')
  await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
  await expect.element(page.getByRole('button', { name: 'Menu' })).toHaveFocus()
})

test('a select shows its choice and reports a new one', async () => {
  // The value stays at high throughout, so the test checks what is reported, not a changed field.
  const onChange = vi.fn()
  mount(
    <Select
      aria-label="Quality"
      value="high"
      onChange={onChange}
      items={[
        { value: 'high', label: 'High quality' },
        { value: 'small', label: 'Small file' },
      ]}
    />,
  )
  const field = page.getByRole('combobox', { name: 'Quality' })
  await expect.element(field).toHaveTextContent('High quality')
  await field.click()
  await page.getByRole('option', { name: 'Small file' }).click()
  expect(onChange).toHaveBeenCalledExactlyOnceWith('small')
})

test('a tooltip describes its trigger on keyboard focus', async () => {
  // A zero delay spares the test the provider's usual wait.
  mount(
    <Tooltip delay={0}>
      <TooltipTrigger>Split</TooltipTrigger>
      <TooltipContent>Split at the playhead</TooltipContent>
    </Tooltip>,
  )
  await userEvent.tab()
  await expect.element(page.getByText('Split at the playhead')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByText('Split at the playhead')).not.toBeInTheDocument()
})
