/*
 * Tries the order list by pointer, click and keyboard, with a small parent that applies each move
 * it is told of. The whole text of the list is compared, in which places and names run together.
 */
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import type { Domain } from '../../../foundation/api/index.ts'
import { mountScreen } from '../../../testing/mount-screen.tsx'
import { withMoved } from './moved.ts'
import { OrderList } from './order-list.tsx'

/**
 * The names serve as keys and so must differ. As a key moves along with its row, the focused
 * button survives the move.
 */
function Clips() {
  const [names, setNames] = useState(['goat', 'rain', 'boat', 'bell'])
  return (
    <OrderList
      label="Order"
      rows={names.map((name) => ({ key: name, name }))}
      onMove={(from, to) => setNames(withMoved(names, from, to))}
    />
  )
}

const list = page.getByRole('list', { name: 'Order' })
const row = (name: string) => list.getByText(name, { exact: true })
const button = (name: string) => list.getByRole('button', { name })

test('a clip is dragged to another place', async () => {
  mountScreen(<Clips />, {} as Domain)
  await expect.element(list).toHaveTextContent('1goat2rain3boat4bell')
  await userEvent.dragAndDrop(row('bell'), row('rain'), { steps: 4 })
  await expect.element(list).toHaveTextContent('1goat2bell3rain4boat')
  // Past the end, it stands there.
  await userEvent.dragAndDrop(row('goat'), document.documentElement, {
    steps: 4,
    targetPosition: { x: 20, y: 300 },
  })
  // The offset is held to three row heights, so goat goes from place 0 to 3 however far below the
  // pointer ends.
  await expect.element(list).toHaveTextContent('1bell2rain3boat4goat')
})

test('a clip goes to either end in one step, and anywhere by the keyboard, which stays with it', async () => {
  mountScreen(<Clips />, {} as Domain)
  // The buttons for either end are visually hidden until the row is hovered or has the focus.
  await row('boat').hover()
  await button('Move “boat” to the front').click()
  await expect.element(list).toHaveTextContent('1boat2goat3rain4bell')
  const toEnd = button('Move “boat” to the end')
  toEnd.element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.element(list).toHaveTextContent('1goat2rain3bell4boat')
  await expect.element(toEnd).toHaveFocus()
  // Boat is last, so the arrow down would lead to place 4 and does nothing. The two arrows up take
  // it from 3 to 1.
  await userEvent.keyboard('{ArrowDown}{ArrowUp}{ArrowUp}')
  await expect.element(list).toHaveTextContent('1goat2boat3rain4bell')
  await expect.element(toEnd).toHaveFocus()
})
