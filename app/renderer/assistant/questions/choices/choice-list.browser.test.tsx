/*
 * Checks in a real browser how the list of choices looks and answers: as a grid of families, as a
 * plain list, and with a number typed by hand. The helper show mounts the list as an open question
 * and returns the spy for picks, along with a function that renders it again as answered. The list
 * does not mark a pick by itself, so a test has to call answerWith to see one.
 */
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { mount } from '../../../testing/mount.tsx'
import { ChoiceList } from './choice-list.tsx'
import type { ChoiceOption } from './choice-rules.ts'

const bold: ChoiceOption = { label: 'Bold', reply: 'A bold one', family: 'bold' }
const auto: ChoiceOption = {
  label: 'Surprise me',
  detail: 'Whatever suits the video',
  reply: 'You choose',
  family: 'auto',
}

function show(options: ChoiceOption[]) {
  const onPick = vi.fn<(reply: string) => void>()
  const list = (isActive: boolean, pickedReply: string | null) => (
    <ChoiceList {...{ options, isActive, pickedReply, onPick }} numberLimit={30} />
  )
  // Starts active with nothing picked; answerWith later turns the list inactive and sets the reply
  // in one update, which is why the cards are then disabled as well as marked.
  const { update } = mount(list(true, null))
  return { onPick, answerWith: (reply: string) => update(list(false, reply)) }
}

test('options that are all families stand in a grid with their samples', async () => {
  const { onPick, answerWith } = show([bold, auto])
  const cards = page.getByTestId('assistant-family-choice')
  await expect
    .element(cards.first())
    .toHaveTextContent('BoldBig text, colored keywords, fast pace.')
  await expect.element(cards.last()).toHaveTextContent('You pickWhatever suits the video')
  await cards.last().click()
  expect(onPick).toHaveBeenCalledExactlyOnceWith('You choose')

  answerWith('You choose')
  await expect.element(cards.last()).toHaveAttribute('aria-pressed', 'true')
  await expect.element(cards.first()).toBeDisabled()
})

test('one option without a family makes it a plain list', async () => {
  show([bold, { label: 'Something else', reply: 'Something else', family: null }])
  // Waiting for the plain button first matters, since elements() on the next line reads the page
  // once without retrying and would also be empty before anything is drawn.
  await expect.element(page.getByTestId('assistant-choice').last()).toBeVisible()
  expect(page.getByTestId('assistant-family-choice').elements()).toEqual([])
})

test('whoever wants another number types it at once', async () => {
  const counts = ['3 clips', '5 clips'].map((label) => ({ label, reply: label, family: null }))
  const { onPick } = show(counts)
  await page.getByTestId('assistant-choice-custom-number').click()
  await expect.element(page.getByRole('textbox')).toHaveFocus()
  // Enter submits the form in the popover. The unit comes from "5 clips", the largest label, so
  // typing 4 gives "4 clips", which is within the limit of 30.
  await userEvent.keyboard('4{Enter}')
  expect(onPick).toHaveBeenCalledExactlyOnceWith('4 clips')
})
