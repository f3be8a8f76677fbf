import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'

import { ChatThreadLayout } from '../../features/chat-kit/index.ts'
import type { Domain } from '../../foundation/api/index.ts'
import { mountScreen } from '../../testing/mount-screen.tsx'
import { useRecordChat } from './chat/index.ts'
import { PROPOSAL_DRAFT_DEFAULTS, proposalDraftReducer } from './chat/proposal-draft.ts'
import { readSavedRecordChat } from './chat/saved-record-chat.ts'
import { RecordChatMessages } from './screens/record-chat-messages.tsx'
import { scriptRequestOf } from './script/script-request.ts'
import { scriptFromText } from './script/script-text.ts'
import { clearSavedRecordChat, storedRecordChat } from './stored-record-chat.ts'

const scriptOf = (text: string) => ({
  formatId: 'list',
  beats: [{ id: 'a', kind: 'hook' as const, text, emphasis: 'Tea' }],
})

function Chat() {
  const chat = useRecordChat()
  return (
    <ChatThreadLayout
      layout="page"
      messages={<RecordChatMessages chat={chat} onOpenScript={() => {}} />}
      footer={
        <>
          <input
            aria-label="Message"
            onKeyDown={({ key, currentTarget }) =>
              key === 'Enter' && chat.send(currentTarget.value)
            }
          />
          <button type="button" onClick={() => chat.setIsRecordingBusy(!chat.isRecordingBusy)}>
            Take
          </button>
          <output aria-label="Prompter">{chat.recorderScript?.beats[0]?.text}</output>
        </>
      }
    />
  )
}

async function say(text: string): Promise<void> {
  await page.getByLabelText('Message').fill(text)
  await userEvent.keyboard('{Enter}')
}

const lastLine = () => readSavedRecordChat()?.entries.at(-1)

beforeEach(clearSavedRecordChat)

test('a script is written, survives a malformed answer, and reaches the prompter after the take', async () => {
  const scripts = [scriptOf('Tea wins.'), { beats: 'none' }, scriptOf('Coffee loses.')]
  const writeScript = vi.fn(async (_request: { idea: string }) => ({
    scriptId: 'id',
    script: scripts.shift(),
  }))
  storedRecordChat.write({ entries: 'damaged' })
  mountScreen(<Chat />, { getScriptWriterContext: () => ({ writeScript }) } as unknown as Domain)
  await say(' Tea, ok? ')
  await expect
    .poll(lastLine)
    .toMatchObject({ id: 2, text: expect.stringMatching(/^Tell me a bit more/) })
  await say('Brewing tea')
  await expect.element(page.getByText('Zoom on “Tea”')).toBeVisible()
  await page.getByRole('textbox', { name: 'Hook' }).fill('It wins.')
  await page.getByRole('button', { name: 'Take' }).click()

  await say('Funnier')
  await expect.poll(lastLine).toMatchObject({ text: expect.stringMatching(/^I couldn't write/) })
  await say('Shorter')
  await expect.poll(lastLine).toMatchObject({ kind: 'script', version: 2 })
  expect(writeScript.mock.lastCall?.[0].idea).toBe(
    'Brewing tea\n\nChanges the creator asks for: Shorter',
  )
  expect(readSavedRecordChat()).toMatchObject({
    stage: 'review',
    versions: [scriptOf('Tea wins.'), {}],
  })
  await expect.element(page.getByLabelText('Prompter')).toHaveTextContent('It wins.')
  await page.getByRole('button', { name: 'Take' }).click()
  await expect.element(page.getByLabelText('Prompter')).toHaveTextContent('Coffee loses.')
})

test('a request follows pace and language, and edited text keeps the beats that it replaces', () => {
  expect([103, 130, 190, 250].map((wpm) => scriptRequestOf('', 'en', wpm).targetWords)).toEqual([
    60, 76, 111, 140,
  ])
  expect(['es_MX', 'pt-BR', 'de'].map((locale) => scriptRequestOf('', locale, 190).locale)).toEqual(
    ['es', 'pt', 'en'],
  )
  expect(scriptFromText(' \n \n', scriptOf('Old'))).toBeNull()
  expect(scriptFromText('One\n \nTwo', scriptOf('Old'))).toMatchObject({
    formatId: 'list',
    beats: [
      { id: 'a', kind: 'hook', text: 'One' },
      { kind: 'point', text: 'Two' },
    ],
  })
})

test('another niche starts the draft afresh but for its reference and pace', () => {
  const draft = { ...PROPOSAL_DRAFT_DEFAULTS.draft, idea: 'Squats', reference: { key: 'video' } }
  const state = { ...PROPOSAL_DRAFT_DEFAULTS, draft, script: scriptOf('Old'), wpm: 150 }
  expect(proposalDraftReducer(state, { type: 'niche', nicheId: 'fitness', label: '' })).toBe(state)
  expect(proposalDraftReducer(state, { type: 'niche', nicheId: 'food', label: '' })).toMatchObject({
    draft: { idea: '', reference: draft.reference },
    script: null,
    wpm: 150,
  })
})
