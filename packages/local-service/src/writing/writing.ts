import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'

import { REPLIES } from '../assistant/replies.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { json, NO_CONTENT } from '../server/answer.ts'
import { type Fields, numberIn, optionalTextIn, textIn } from '../server/fields.ts'
import { readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { RecordStore } from '../store/record-store.ts'
import { createScriptWriter } from './script-writer.ts'

const USUAL_SCRIPT_WORDS = 110

type Texts = {
  hooks: string[]
  caption: string
  description: string
}

const TEXTS = JSON.parse(
  readFileSync(new URL('../../content/writing.json', import.meta.url), 'utf8'),
) as Texts

/** What the assistant writes beside videos, and the style that it writes and cuts in. */
export function createWritingRoutes(store: RecordStore, projects: ProjectShelf): UserRoute[] {
  const styles = store.table<{ userId: string; style: Fields }>('brandStyles')
  const writeScript = createScriptWriter()

  return [
    userRoute('POST', 'assistant/scripts', async (request) => {
      const fields = await readFields(request)
      const script = writeScript({
        idea: optionalTextIn(fields, 'idea') ?? '',
        locale: optionalTextIn(fields, 'locale') ?? 'en',
        targetWords: Number(fields.targetWords) || USUAL_SCRIPT_WORDS,
      })
      return json({ scriptId: randomUUID(), script })
    }),
    userRoute('POST', 'assistant/hooks', async (request) => {
      const fields = await readFields(request)
      const topic = textIn(fields, 'topic')
      const hooks = TEXTS.hooks.map((hook) => hook.replace('{topic}', topic))
      return json({ hooks: hooks.slice(0, numberIn(fields, 'count')) })
    }),
    userRoute(
      'PUT',
      'assistant/projects/:projectId/revisions/:revision/post-suggestion',
      ({ userId, params }) => {
        const { title } = projects.find(userId, params.projectId!)
        return json({
          suggestionId: randomUUID(),
          status: 'READY',
          language: 'en',
          tiktok: { caption: TEXTS.caption.replace('{title}', title) },
          youtube: { title, description: TEXTS.description.replace('{title}', title) },
        })
      },
    ),
    userRoute('GET', 'assistant/skills', () => json({ skills: REPLIES.skills })),
    userRoute('GET', 'assistant/style', ({ userId }) => {
      const kept = styles.get(userId)
      return kept ? json(kept.style) : NO_CONTENT
    }),
    userRoute('PUT', 'assistant/style', async (request) => {
      const { userId } = request
      return json(styles.put(userId, { userId, style: await readFields(request) }).style)
    }),
  ]
}
