/*
 * Checks in a real browser that the prompter's text outlives its panel and stays with its own
 * project. Panels stands in for an app that switches projects: the key throws the button away on
 * each switch, so the text can't survive in its component state.
 */
import { useState } from 'react'
import { beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { TooltipProvider } from '../../design-system/index.ts'
import { mount } from '../../testing/mount.tsx'
import { RecordOverlayButton } from './record-overlay-button.tsx'

/**
 * Exact matching keeps a short name such as Record from also finding buttons with longer names.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })

function Panels() {
  const [projectId, setProjectId] = useState('walk')
  return (
    <TooltipProvider>
      <RecordOverlayButton
        key={projectId}
        projectId={projectId}
        mayRecord={() => true}
        onFileRecorded={() => {}}
      />
      {['swim', 'walk'].map((id) => (
        <button key={id} onClick={() => setProjectId(id)}>
          {id}
        </button>
      ))}
    </TooltipProvider>
  )
}

// Text stored by an earlier test would otherwise show up in this one.
beforeEach(() => localStorage.clear())

test('what is to be read out is there again when its panel has been away, and in its project alone', async () => {
  await page.viewport(1100, 800)
  mount(<Panels />)
  const prompter = page.getByRole('textbox')
  const openPrompter = async () => {
    await button('Record').click()
    await button('Camera').click()
    await button('Prompter').click()
  }
  const leave = async () => {
    // Two presses, as the prompter is opened from within the camera view; the next line then waits
    // until no dialog is left.
    await userEvent.keyboard('{Escape}{Escape}')
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  }
  await openPrompter()
  await prompter.fill('Hello from the harbour')
  await leave()
  // Visits the other project first, which must be empty, then returns to the one where the text
  // was typed.
  for (const [projectId, text] of [
    ['swim', ''],
    ['walk', 'Hello from the harbour'],
  ] as const) {
    await button(projectId).click()
    await openPrompter()
    await expect.element(prompter).toHaveValue(text)
    await leave()
  }
})
