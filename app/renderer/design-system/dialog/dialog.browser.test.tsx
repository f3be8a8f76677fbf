/*
 * Drives the dialogs and sheets in a real browser, with clicks, key presses and history steps
 * rather than made-up events. The rendering cases mount a small component that holds the open
 * state, act on it through the page, and wait for what the page shows, since opening, closing and
 * resizing take time. What must not happen is read from mock callbacks once the visible outcome
 * has settled. The order inside a case matters: a key is sent only after the focus or the disabled
 * state it depends on has been seen.
 */
import { useState } from 'react'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import {
  BottomSheet,
  Button,
  Dialog,
  DialogContent,
  DialogOverlay,
  DialogPortal,
  DialogTitle,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  nestedSheetLayers,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  ResponsiveDialog,
  showToast,
  Toaster,
} from '../index.ts'

/**
 * Both locators search the page anew at each use, so they can be made before anything is mounted
 * and still serve after a dialog has gone.
 */
const dialog = page.getByRole('dialog')
const nameField = page.getByRole('textbox', { name: 'Name' })

// 1024 px lies above the 767 px limit for sheets, so a responsive dialog is a centred one unless a
// case narrows the window itself. Setting it before each case also undoes the resizing of an
// earlier one.
beforeEach(() => page.viewport(1024, 768))

/**
 * A given `onOpenChange` takes the place of `setOpen`, so a request to close is reported but
 * `isOpen` stays true. That makes the dialog refuse to close.
 */
function NameDialog({ onOpenChange }: { onOpenChange?: (open: boolean) => void }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button onClick={() => setOpen(true)}>Rename</Button>
      <Dialog open={isOpen} onOpenChange={onOpenChange ?? setOpen}>
        <DialogPortal>
          <DialogOverlay data-testid="veil" />
          <DialogContent>
            <DialogTitle>Name</DialogTitle>
            <input aria-label="Name" />
            <Popover>
              <PopoverTrigger>Help</PopoverTrigger>
              <PopoverPortal>
                <PopoverContent>Any name will do.</PopoverContent>
              </PopoverPortal>
            </Popover>
          </DialogContent>
        </DialogPortal>
      </Dialog>
    </>
  )
}

describe('a dialog', () => {
  test('closes by Escape and gives the focus back to where it was', async () => {
    mount(<NameDialog />)
    const opener = page.getByRole('button', { name: 'Rename' })
    await opener.click()
    // The field is the first control in the panel and gets the focus. Waiting for it makes sure
    // the Escape comes when the dialog is ready for it.
    await expect.element(nameField).toHaveFocus()
    await userEvent.keyboard('{Escape}')
    await expect.element(dialog).not.toBeInTheDocument()
    await expect.element(opener).toHaveFocus()
  })

  test('stays open while a toast or a popover above it is used, and closes by its veil', async () => {
    mount(
      <>
        <NameDialog />
        <Toaster duration={Infinity} />
      </>,
    )
    await page.getByRole('button', { name: 'Rename' }).click()
    // Without an end to its duration the toast cannot vanish before it is clicked.
    showToast({ title: 'Link copied' }, { duration: Infinity })
    await page.getByText('Link copied').click()
    await page.getByRole('button', { name: 'Help' }).click()
    await page.getByText('Any name will do.').click()
    await expect.element(nameField).toBeVisible()
    // The first Escape takes the popover only; the dialog must still be there afterwards.
    await userEvent.keyboard('{Escape}')
    await expect.element(page.getByText('Any name will do.')).not.toBeInTheDocument()
    await expect.element(dialog).toBeVisible()
    // The panel covers the middle of the veil: at 1024 px it is 672 px wide and starts at (1024 -
    // 672) / 2 = 176 px. A click at 5, 5 hits the veil itself.
    await page.getByTestId('veil').click({ position: { x: 5, y: 5 } })
    await expect.element(dialog).not.toBeInTheDocument()
  })

  test('leaves an Escape to the one above it, also while that one saves', async () => {
    const closeLower = vi.fn()
    // The two dialogs are siblings, so nesting does not tell which is above. This one renders
    // after the other and gets the higher place, which makes the Escape its own.
    function Saving() {
      const [isSaving, setSaving] = useState(false)
      const [isOpen, setOpen] = useState(true)
      return (
        <Dialog open={isOpen} onOpenChange={setOpen}>
          <DialogPortal>
            <DialogContent>
              <Button disabled={isSaving} onClick={() => setSaving(true)}>
                Save
              </Button>
            </DialogContent>
          </DialogPortal>
        </Dialog>
      )
    }
    mount(
      <>
        <Dialog open onOpenChange={closeLower}>
          <DialogPortal>
            <DialogContent>Below</DialogContent>
          </DialogPortal>
        </Dialog>
        <Saving />
      </>,
    )
    await page.getByRole('button', { name: 'Save' }).click()
    // Disabling the pressed button takes the focus out of the upper dialog, which is the state the
    // Escape has to meet.
    await expect.element(page.getByRole('button', { name: 'Save' })).toBeDisabled()
    await userEvent.keyboard('{Escape}')
    // The button stands for the upper dialog here, as the lower one stays open and would still
    // match the role.
    await expect.element(page.getByRole('button', { name: 'Save' })).not.toBeInTheDocument()
    expect(closeLower).not.toHaveBeenCalled()
  })

  test('that refuses to close holds the page at every step back', async () => {
    const refuse = vi.fn()
    mount(<NameDialog onOpenChange={refuse} />)
    const address = location.href
    await page.getByRole('button', { name: 'Rename' }).click()
    // `times` is the running total of refusals, so each of the three steps back must add exactly
    // one.
    for (const times of [1, 2, 3]) {
      // A step back needs the dialog's own history entry to land on the same page. After a refusal
      // the entry has to be put back first, hence the wait in every round; a null state gives
      // 'undefined' and is polled again.
      await expect.poll(() => typeof history.state?.dialogId).toBe('number')
      await navigation.back().committed
      await expect.poll(() => refuse.mock.calls.length).toBe(times)
    }
    expect(location.href).toBe(address)
    await expect.element(dialog).toBeVisible()
  })

  test('can be opened from a menu', async () => {
    // The dialog stands beside the menu and not in it, so it outlives the menu's content when an
    // item is chosen.
    function Menu() {
      const [isOpen, setOpen] = useState(false)
      return (
        <>
          <DropdownMenu>
            <DropdownMenuTrigger>Project</DropdownMenuTrigger>
            <DropdownMenuContent>
              <DropdownMenuItem onSelect={() => setOpen(true)}>Rename</DropdownMenuItem>
            </DropdownMenuContent>
          </DropdownMenu>
          <ResponsiveDialog open={isOpen} onOpenChange={setOpen} title="Name">
            <input aria-label="Name" />
          </ResponsiveDialog>
        </>
      )
    }
    mount(<Menu />)
    await page.getByRole('button', { name: 'Project' }).click()
    await page.getByRole('menuitem', { name: 'Rename' }).click()
    await expect.element(nameField).toHaveFocus()
    await expect.element(page.getByRole('menu')).not.toBeInTheDocument()
    // Asked a second time because a closing menu may hand the focus back to its trigger, and that
    // would happen after the first check.
    await expect.element(nameField).toHaveFocus()
  })
})

test('a responsive dialog is a sheet up to 767 px and a dialog from 768 px on, with the same content', async () => {
  await page.viewport(767, 600)
  const onOpenChange = vi.fn()
  mount(
    <ResponsiveDialog open onOpenChange={onOpenChange} closeButtonAriaLabel="Close">
      <input aria-label="Name" />
      <div data-testid="list" className="h-20 shrink-0 overflow-y-auto">
        <p className="h-96">A long list</p>
      </div>
    </ResponsiveDialog>,
  )
  const list = page.getByTestId('list')
  const close = page.getByRole('button', { name: 'Close' })
  // Measured at each call, so polling follows the panel while it moves or changes its looks.
  const bottomOf = () => dialog.element().getBoundingClientRect().bottom
  await expect.element(nameField).toHaveFocus()
  // The unfinished text and the scroll position below are what a remount would lose.
  await userEvent.keyboard('Half a na')
  list.element().scrollTop = 50
  await expect.element(close).not.toBeInTheDocument()
  // The bottom edge at 600, the height of the window, shows that the sheet has finished sliding
  // in.
  await expect.poll(bottomOf).toBe(600)

  for (const width of [768, 767, 768]) {
    await page.viewport(width, 600)
    const isDialog = width === 768
    await expect.poll(() => close.query() !== null).toBe(isDialog)
    // A centred dialog is at most 95% of 600 = 570 px high, so its bottom edge is at 585 or above
    // and never reaches 600.
    await expect.poll(() => bottomOf() < 600).toBe(isDialog)
    await expect.element(nameField).toHaveFocus()
    // One letter for each of the three widths turns "Half a na" into "Half a nammm", provided the
    // field is never replaced.
    await userEvent.keyboard('m')
    expect(list.element().scrollTop).toBe(50)
  }
  await expect.element(nameField).toHaveValue('Half a nammm')
  expect(onOpenChange).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  expect(onOpenChange).toHaveBeenCalledExactlyOnceWith(false)
})

test.for([
  { isModal: true, isOpenAfterwards: false },
  { isModal: false, isOpenAfterwards: true },
])('a press beside a sheet, modal $isModal', async ({ isModal, isOpenAfterwards }) => {
  const behind = vi.fn()
  function Sheet() {
    const [isOpen, setOpen] = useState(true)
    return (
      <>
        <Button onClick={behind}>Behind</Button>
        <BottomSheet open={isOpen} onOpenChange={setOpen} isModal={isModal}>
          <p>Content</p>
        </BottomSheet>
      </>
    )
  }
  mount(<Sheet />)
  await expect.element(page.getByText('Content')).toBeVisible()
  // A modal sheet makes the button unreachable for an ordinary click, so the press is forced at
  // its coordinates, 4 px inside its corner, and the browser decides what it hits.
  const { x, y } = page.getByText('Behind').element().getBoundingClientRect()
  await userEvent.click(document.documentElement, { position: { x: x + 4, y: y + 4 }, force: true })
  const content = expect.element(page.getByText('Content'))
  await (isOpenAfterwards ? content.toBeVisible() : content.not.toBeInTheDocument())
  expect(behind).toHaveBeenCalledTimes(isModal ? 0 : 1)
})

test('sheets above others get layers of their own', () => {
  // `false` counts as 0 and `true` as 1, so `true` gives 1400 + 30 = 1430 and 1410 + 30 = 1440.
  // The index that `map` also passes is ignored.
  expect([false, 0, true, 2].map(nestedSheetLayers)).toEqual([
    undefined,
    undefined,
    { overlay: 1430, content: 1440 },
    { overlay: 1460, content: 1470 },
  ])
})
