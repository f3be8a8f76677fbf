/*
 * Checks in a real browser which presses count when the page changes under the mouse. The guard is
 * installed on the window once for all tests and reads a clock that moves only when a test says
 * so. Clicks in a row thus fall at the same moment, and adding 500 makes the next one a separate
 * press.
 */
import { useState } from 'react'
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../testing/mount.tsx'
import { ignorePressesOnArrivals } from './double-press.ts'
import {
  Button,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
  ResponsiveDialog,
} from './index.ts'

const button = (name: string) => page.getByRole('button', { name, exact: true })

// However slow the machine is, no time passes between two clicks.
let now = 0
// The guard's listeners stay on the window and remember the last counted press from one test to
// the next. The step of 500 before each test makes that press too old to matter, since the guard
// ignores only presses less than 500 apart.
beforeAll(() => ignorePressesOnArrivals(() => now))
beforeEach(() => {
  now += 500
})

/**
 * Posting a title removes its row, so the next row moves up to where the mouse rests.
 */
function Posts({ onPost }: { onPost: (title: string) => void }) {
  const [titles, setTitles] = useState(['First', 'Second', 'Third'])
  const post = (title: string) => {
    onPost(title)
    setTitles(titles.filter((other) => other !== title))
  }
  return titles.map((title) => (
    <Button key={title} className="flex w-40" onClick={() => post(title)}>
      {title}
    </Button>
  ))
}

test('a double click posts one of a list, and a resting mouse posts the next with every later press', async () => {
  const onPost = vi.fn()
  mount(<Posts onPost={onPost} />)
  await button('First').dblClick()
  // `Second` now lies where `First` was and the clock has not moved, so this press is ignored as
  // well.
  await button('Second').click()
  expect(onPost.mock.calls).toEqual([['First']])
  for (const title of ['Second', 'Third']) {
    now += 500
    await button(title).click()
    expect(onPost).toHaveBeenLastCalledWith(title)
  }
})

test('a double click opens a dialog, and neither its veil nor its button takes the second press', async () => {
  const confirm = vi.fn()
  function Deletion() {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <Button className="fixed top-0 left-0" onClick={() => setOpen(true)}>
          In the corner
        </Button>
        <Button className="fixed inset-1/4 size-1/2" onClick={() => setOpen(true)}>
          In the middle
        </Button>
        <ResponsiveDialog open={isOpen} onOpenChange={setOpen}>
          <Button className="h-40" onClick={confirm}>
            Delete
          </Button>
        </ResponsiveDialog>
      </>
    )
  }
  mount(<Deletion />)
  // The two openers lie where different parts of the dialog arrive: the veil over the corner, the
  // content over the middle. If the veil took the second press, the dialog would close again.
  for (const opener of ['In the corner', 'In the middle']) {
    await button(opener).dblClick()
    await expect.element(button('Delete')).toBeVisible()
    await userEvent.keyboard('{Escape}')
    await expect.element(button('Delete')).not.toBeInTheDocument()
  }
  expect(confirm).not.toHaveBeenCalled()
})

test('a menu that a double click opens stays open, and a later press closes it', async () => {
  mount(
    <DropdownMenu modal={false}>
      <DropdownMenuTrigger>Options</DropdownMenuTrigger>
      <DropdownMenuContent>
        <DropdownMenuItem>Rename</DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>,
  )
  const row = page.getByRole('menuitem', { name: 'Rename' })
  await button('Options').click()
  await expect.element(row).toBeVisible()
  // The trigger is still the same button, yet the press is dropped: the guard makes an exception
  // for buttons that open a popup. Otherwise this press would close the menu.
  await button('Options').click()
  await expect.element(row).toBeVisible()
  now += 500
  await button('Options').click()
  await expect.element(row).not.toBeInTheDocument()
})

test('what a quick person means counts: the same toggle again, and a press elsewhere', async () => {
  const onPost = vi.fn()
  function Player() {
    const [isPlaying, setPlaying] = useState(false)
    // The keys make React replace the label's element with each toggle. The guard compares the
    // button around it, which stays the same, so the second press counts.
    return (
      <Button onClick={() => setPlaying(!isPlaying)}>
        {isPlaying ? <b key="pause">Pause</b> : <i key="play">Play</i>}
      </Button>
    )
  }
  mount(
    <>
      <Player />
      <Posts onPost={onPost} />
    </>,
  )
  await button('Play').click()
  await button('Pause').click()
  await expect.element(button('Play')).toBeVisible()

  await button('First').click()
  // The guard remembers only the last counted press. `Third` lies below the place of `First`, and
  // `Second` is then pressed away from the place of `Third`, so each counts without any time
  // passing.
  await button('Third').click()
  await button('Second').click()
  expect(onPost.mock.calls).toEqual([['First'], ['Third'], ['Second']])
})

test('a press of a key on what has just got there counts', async () => {
  const onPost = vi.fn()
  mount(<Posts onPost={onPost} />)
  await button('First').click()
  button('Second').element().focus()
  // The key press makes the guard forget the mouse press before it. That is why `Third` can be
  // clicked next, although it has moved to the place where `First` was pressed at the same clock
  // time.
  await userEvent.keyboard('{Enter}')
  await button('Third').click()
  expect(onPost.mock.calls).toEqual([['First'], ['Second'], ['Third']])
})
