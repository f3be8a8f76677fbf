import { randomUUID } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { readFile } from 'node:fs/promises'

import { type BrandRecord, brandRecordSchema } from '@kavrix/service-records'

import { titlesIn } from '../choosing/index.ts'
import type { SpokenWord } from '../media/speech.ts'
import { clipWordsOf } from '../projects/clip-words.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { REPLIES } from '../replies.ts'
import { json, NO_CONTENT, Refusal } from '../server/answer.ts'
import { numberIn, optionalTextIn, textIn } from '../server/fields.ts'
import { parseJson, readFields } from '../server/request.ts'
import { type UserRoute, userRoute } from '../server/user-route.ts'
import type { Storage } from '../storage/storage.ts'
import type { RecordStore } from '../store/record-store.ts'
import { createScriptWriter } from './script-writer.ts'

const USUAL_SCRIPT_WORDS = 110

const { hooks: HOOKS } = JSON.parse(
  readFileSync(new URL('../../content/writing.json', import.meta.url), 'utf8'),
) as { hooks: string[] }
const QUOTES_PER_DESCRIPTION = 3

type Collaborators = { store: RecordStore; projects: ProjectShelf; storage: Storage }

const NO_SPEECH = {
  suggestionId: null,
  status: 'NO_SPEECH',
  language: null,
  tiktok: null,
  youtube: null,
}

/** Texts for a post, taken from what is said in it. */
function suggestionOf(title: string, words: SpokenWord[]) {
  const quotes = titlesIn(words).filter((quote) => quote !== title)
  const description = [title, ...quotes.slice(0, QUOTES_PER_DESCRIPTION)].join('\n')
  return {
    suggestionId: randomUUID(),
    status: 'READY',
    language: 'en',
    tiktok: { caption: [title, ...quotes.slice(0, 1)].join('\n') },
    youtube: { title, description },
  }
}

/** What the assistant writes beside videos, and the style that it writes and cuts in. */
export function createWritingRoutes({ store, projects, storage }: Collaborators): UserRoute[] {
  const styles = store.table<{ userId: string; style: BrandRecord }>('brandStyles')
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
      const hooks = HOOKS.map((hook) => hook.replace('{topic}', topic))
      return json({ hooks: hooks.slice(0, numberIn(fields, 'count')) })
    }),
    userRoute(
      'PUT',
      'assistant/projects/:projectId/revisions/:revision/post-suggestion',
      async ({ userId, params }) => {
        const project = projects.find(userId, params.projectId!)
        const object = storage.get(projects.documentPathOf(project, Number(params.revision)))
        if (!object) throw new Refusal(404, 'ProjectRevisionNotFoundException')
        const words = clipWordsOf(parseJson(await readFile(storage.fileOf(object), 'utf8')))
        return json(words.length > 0 ? suggestionOf(project.title, words) : NO_SPEECH)
      },
    ),
    userRoute('GET', 'assistant/skills', () => json({ skills: REPLIES.skills })),
    userRoute('GET', 'assistant/style', ({ userId }) => {
      const kept = styles.get(userId)
      return kept ? json(kept.style) : NO_CONTENT
    }),
    userRoute('PUT', 'assistant/style', async (request) => {
      const { userId } = request
      const style = brandRecordSchema.parse(await readFields(request))
      return json(styles.put(userId, { userId, style }).style)
    }),
  ]
}
