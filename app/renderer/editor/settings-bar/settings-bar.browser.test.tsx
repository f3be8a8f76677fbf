/*
 * Tests the settings bar in a browser against a test host with a small project. The cases cover
 * which buttons a selection brings up, how stroke edits reach the document, and how typed audio
 * values are held within limits. Each one selects items, works the bar as a user would and reads
 * the outcome from the host.
 */
import { audio, image, project, rowEffect, seconds, video } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { createTestHost, OverHost } from '../testing/index.ts'
import { SettingsBar } from './index.ts'

function mountBar(...ids: string[]) {
  const editor = createTestHost(
    project({
      main: [video('talk', 0, 3, { audio: { assetId: 'film' } })],
      over: [image('logo', 0, 3)],
      effects: [rowEffect('blur', 0, 1)],
      sound: [audio('music', 0, 3)],
    }),
  )
  editor.selectItems(...ids)
  mount(<OverHost of={editor}>{(host) => <SettingsBar host={host} />}</OverHost>)
  return editor
}

const button = (name: string) => page.getByRole('button', { name, exact: true })

// Names are listed in bar order. Two selected items fail the single-item rules, which leaves
// Position; the effect matches no rule, so no bar is drawn.
test.for<[string[], string]>([
  [['talk'], 'Filters,Radius,Opacity,Stroke weight,Background,Audio,Crop,Editor'],
  [['logo'], 'Filters,Radius,Opacity,Stroke weight,Crop,Editor'],
  [['music'], 'Audio'],
  [['talk', 'music'], 'Position'],
  [['blur'], ''],
])('%j offers %s', ([ids, offered]) => {
  mountBar(...ids)
  const buttons = page.getByRole('button').elements()
  expect(buttons.map((shown) => shown.ariaLabel ?? shown.textContent).join()).toBe(offered)
})

test('a stroke starts at weight 4, and goes at weight 0', async () => {
  const editor = mountBar('talk')
  await button('Stroke weight').click()
  await button('Dashed stroke').click()
  // A weight of 4 times 1.5 gives the width 6.
  expect(editor.items()[0]).toMatchObject({ stroke: { width: 6, paint: '#000000', style: 'dash' } })
  page.getByRole('slider').element().focus()
  await userEvent.keyboard('{ArrowRight}')
  // One step up is weight 5, hence 7.5, and the style is kept.
  expect(editor.items()[0]).toMatchObject({ stroke: { width: 7.5, style: 'dash' } })
  await userEvent.keyboard('{Home}')
  expect(editor.items()[0]).not.toHaveProperty('stroke')
  // Style, arrow key and Home are one revision each; opening the popover adds none.
  expect(editor.store.getSnapshot().revision).toBe(3)
})

test('speed, volume and fades are typed within their limits', async () => {
  const editor = mountBar('music')
  await button('Audio').click()
  // The order matters: the speed is entered first and shortens the 3 s clip to 2 s before the
  // fades are typed.
  const typed = { Velocity: '1.5x', Volume: '150', 'Fade In': '2s', 'Fade Out': '2.1' }
  for (const [name, text] of Object.entries(typed)) {
    await page.getByRole('textbox', { name }).fill(text)
    await userEvent.keyboard('{Enter}')
  }
  const music = editor.items().at(-1)
  const fadeIn = { durationTicks: seconds(2), easing: 'linear' }
  expect(music).toMatchObject({ durationTicks: seconds(2), audio: { gain: 1.5, fadeIn } })
  // The 2.1 s typed exceeds the 2 s clip, and no fade-out is stored.
  expect(music).not.toHaveProperty('audio.fadeOut')
})
