import { readdirSync, readFileSync } from 'node:fs'

import { expect, test } from 'vitest'

import { firstOrderOf } from '../index.ts'

const TEXTS = new URL('../../../../../app/renderer/locales/', import.meta.url)

type Workspace = {
  home: {
    placeholders: Record<string, Record<string, string>>
    suggestions: Record<'clips' | 'edit', { request: string }>
  }
  record_chat: { clips_request: string; edit_request: string }
}

const workspaceOf = (language: string): Workspace =>
  JSON.parse(readFileSync(new URL(`${language}/workspace.json`, TEXTS), 'utf8')) as Workspace

const examplesOf = ({ home, record_chat: chat }: Workspace): string[] => [
  ...Object.values(home.placeholders).flatMap((texts) => Object.values(texts)),
  ...[home.suggestions.clips, home.suggestions.edit].map(({ request }) => request),
  chat.clips_request,
  chat.edit_request,
]

test.each(readdirSync(TEXTS))(
  'every example that the application shows in "%s" leads to clips or an edit of the whole video',
  (language) => {
    const meant = examplesOf(workspaceOf('en'))
    for (const [at, example] of examplesOf(workspaceOf(language)).entries()) {
      const { form, about, without } = firstOrderOf(example)
      const isEdit = /^(?:edit|cut|turn my stream)/i.test(meant[at]!)
      expect([example, form]).toEqual([example, isEdit ? 'edit' : 'clips'])
      expect([example, about, without]).toEqual([example, [], []])
    }
  },
)
