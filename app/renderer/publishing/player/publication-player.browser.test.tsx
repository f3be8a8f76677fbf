import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { fixtures } from '../../testing/media-fixtures.ts'
import { mount } from '../../testing/mount.tsx'
import { PublicationPlayer } from './index.ts'

test('a player keeps to its range, follows its keys and gives way to another', async () => {
  const src = await fixtures.videoFixture({ seconds: 60 })
  const { container } = mount(
    <div className="grid h-40 grid-cols-2">
      <PublicationPlayer src={src} />
      <PublicationPlayer src={src} clipRange={{ startTime: 10, endTime: 11 }} />
    </div>,
  )
  const players = page.getByRole('region', { name: 'Video player' })
  await expect
    .element(players.last().getByRole('slider', { name: 'Seek' }))
    .toHaveAttribute('max', '1')
  const [whole, ranged] = container.querySelectorAll('video')
  whole!.loop = true

  await players
    .first()
    .getByRole('button', { name: 'Play video' })
    .click({ position: { x: 9, y: 9 } })
  await expect.poll(() => whole!.paused).toBe(false)
  await players
    .last()
    .getByRole('button', { name: 'Play video' })
    .click({ position: { x: 9, y: 9 } })
  await expect
    .poll(() => [whole!.paused, ranged!.paused, ranged!.currentTime])
    .toEqual([true, true, 11])

  await userEvent.keyboard('{ArrowLeft}{ArrowDown}M{Control>}m{/Control}')
  await expect
    .poll(() => [ranged!.currentTime, ranged!.volume, ranged!.muted])
    .toEqual([10, 0.9, true])
  expect(whole!.muted).toBe(false)
})
