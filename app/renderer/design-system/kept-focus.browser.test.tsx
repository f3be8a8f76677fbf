/*
 * Checks in a real browser where the focus goes when the focused row of a list in a dialog is
 * removed. Each button in `Accounts` removes its own row, so pressing one takes away the very
 * element that has the focus.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../testing/mount.tsx'
import { Dialog, DialogContent, DialogPortal, keepFocusWithin } from './index.ts'

/**
 * The Close button stands outside the watched list, so focus that lands there counts as lost from
 * the list.
 */
function Accounts() {
  const [names, setNames] = useState(['Ann', 'Ben', 'Cleo'])
  return (
    <Dialog open>
      <DialogPortal>
        <DialogContent>
          <button>Close</button>
          <ul ref={keepFocusWithin}>
            {names.map((name) => (
              <li key={name}>
                <button onClick={() => setNames(names.filter((other) => other !== name))}>
                  {name}
                </button>
              </li>
            ))}
          </ul>
        </DialogContent>
      </DialogPortal>
    </Dialog>
  )
}

test('in a dialog, the keyboard goes on beside a row that was removed', async () => {
  mount(<Accounts />)
  const row = (name: string) => page.getByRole('button', { name })
  await row('Ben').click()
  // Ben was at index 1, where Cleo stands after the removal: what follows is preferred to what
  // comes before.
  await expect.element(row('Cleo')).toHaveFocus()
  // The dialog would take the focus two frames later.
  await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)))
  await expect.element(row('Cleo')).toHaveFocus()
  // Enter presses Cleo, the last row. Nothing follows it, so the focus goes back to Ann.
  await userEvent.keyboard('{Enter}')
  await expect.element(row('Ann')).toHaveFocus()
})
