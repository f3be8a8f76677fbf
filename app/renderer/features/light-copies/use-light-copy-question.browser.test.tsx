/*
 * Puts three questions in the queue at once and ends each in its own way: by its signal, by
 * confirming and by cancelling.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'

import { mount } from '../../testing/mount.tsx'
import { useLightCopyQuestion } from './use-light-copy-question.tsx'

test('downloads that lack their films ask one after the other, and one that was stopped no longer', async () => {
  // Set on each render, so the test can call ask from outside the component.
  let question!: ReturnType<typeof useLightCopyQuestion>
  function Questions() {
    question = useLightCopyQuestion()
    return question.dialog
  }
  mount(<Questions />)
  const stopped = new AbortController()
  // Without a controller of its own, a question gets one that is never aborted.
  const ask = (name: string, { signal } = new AbortController()) => question.ask(name, signal)
  const answers = [ask('One.mov', stopped), ask('Two.mov'), ask('Three.mov')]
  const asked = (name: string) =>
    page.getByRole('dialog').getByText(`“${name}” isn't on`, { exact: false })

  await expect.element(asked('One.mov')).toBeVisible()
  stopped.abort()
  await expect.element(asked('Two.mov')).toBeVisible()
  await page.getByRole('button', { name: 'Export anyway' }).click()
  await expect.element(asked('Three.mov')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()
  // A question stopped while it waits for its answer counts as refused; its promise does not
  // reject.
  expect(await Promise.all(answers)).toEqual([false, true, false])
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
})
