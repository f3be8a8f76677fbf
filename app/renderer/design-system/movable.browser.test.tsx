/*
 * Checks in a real browser that content handed to `useMovable` survives the change between an
 * aside and a bottom sheet, and that a menu inside it still closes on its own. `Layout` is the
 * page under test, and its `isNarrow` decides where the content stands.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { fixtures } from '../testing/media-fixtures.ts'
import { mount } from '../testing/mount.tsx'
import {
  BottomSheet,
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from './index.ts'
import { useMovable } from './movable.tsx'

function Content({ video }: { video: string | undefined }) {
  return (
    <>
      <video src={video} autoPlay loop muted className="w-20" />
      <input aria-label="Word" />
      <DropdownMenu>
        <DropdownMenuTrigger>More</DropdownMenuTrigger>
        <DropdownMenuContent>
          <DropdownMenuItem>Cut</DropdownMenuItem>
        </DropdownMenuContent>
      </DropdownMenu>
    </>
  )
}

type LayoutProps = { isNarrow: boolean; video?: string; onClose?: () => void }

function Layout({ isNarrow, video, onClose = () => {} }: LayoutProps) {
  // `isNarrow` doubles as the layout value, so the hook hears of the change in the same render
  // that moves `place`. `source` is rendered outside the branch, so it stays mounted when the
  // branch switches.
  const { source, place } = useMovable(<Content video={video} />, isNarrow)
  return (
    <>
      {source}
      {isNarrow ? (
        <BottomSheet open onOpenChange={onClose}>
          {place}
        </BottomSheet>
      ) : (
        <aside>{place}</aside>
      )}
    </>
  )
}

test('what moves into a sheet and back plays on, and is typed on', async () => {
  const video = await fixtures.videoFixture({ seconds: 4, width: 160, height: 90 })
  const { update } = mount(<Layout isNarrow={false} video={video} />)
  const player = document.querySelector('video')!
  // The video has to be playing before the move, or a count of zero pauses would prove nothing.
  await expect.poll(() => player.currentTime).toBeGreaterThan(0)
  let pauses = 0
  player.addEventListener('pause', () => pauses++)
  const field = page.getByRole('textbox', { name: 'Word' })
  await field.click()
  await userEvent.keyboard('Lis')

  update(<Layout isNarrow video={video} />)
  await expect.element(page.getByRole('dialog')).toBeVisible()
  expect(page.getByRole('dialog').element().contains(player)).toBe(true)
  // There is no new click: the letters arrive only if the field has kept the focus. `Lis`, `bo`
  // and `n` make `Lisbon` only if the text and the caret survive both moves.
  await userEvent.keyboard('bo')

  update(<Layout isNarrow={false} video={video} />)
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await userEvent.keyboard('n')
  await expect.element(field).toHaveValue('Lisbon')
  // The same element, not merely another video with the same source.
  expect(document.querySelector('video')).toBe(player)
  // The count is needed beside `paused`, because a video that stopped and started again would look
  // undisturbed at the end.
  expect({ pauses, isPaused: player.paused }).toEqual({ pauses: 0, isPaused: false })
})

test('a menu in what has moved into a sheet closes without it', async () => {
  const onClose = vi.fn()
  mount(<Layout isNarrow onClose={onClose} />)
  await page.getByRole('button', { name: 'More' }).click()
  await expect.element(page.getByRole('menuitem')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('menuitem')).not.toBeInTheDocument()
  // The first Escape belongs to the menu alone; only the next one may reach the sheet.
  expect(onClose).not.toHaveBeenCalled()
  await userEvent.keyboard('{Escape}')
  // `Layout` leaves the sheet open whatever `onClose` does, so the call itself is what can be
  // checked.
  await expect.poll(() => onClose).toHaveBeenCalledOnce()
})
