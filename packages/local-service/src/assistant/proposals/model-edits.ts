import type { Brief } from '../../conversations/brief.ts'
import type { Message, StoredConversation } from '../../conversations/conversation-shelf.ts'
import { tellingStemsIn } from '../../english/words.ts'
import { filmsAt } from '../../film-names/film-references.ts'
import { isNameOf } from '../../film-names/film.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import type { StoredRun } from '../../runs/record/stored-run.ts'
import type { RecordStore } from '../../store/record-store.ts'

const LIKE =
  /\b(?:(?<!\bwould |['’]d )like|similar to|same (?:\w+ )?as|(?:style|look|feel|pace) (?:of|as)|match(?:es|ing)?) /gi
const LATEST = /^(?:the |my |our )?(?:last|latest|previous) (?:edit|one|video|film|time)\b/i

/** "Like the studio tour", "the same style as my last edit" */
function editNamedIn(text: string, edits: StoredProject[]): StoredProject | undefined {
  // Of those that are called the same, the newest is meant.
  const films = [...new Map(edits.map((edit) => [edit.title, edit])).values()].map(
    ({ projectId, title }) => ({ mediaId: projectId, name: title, fileName: title }),
  )
  const editAt = (words: string): StoredProject | undefined => {
    if (LATEST.test(words)) return edits.at(-1)
    const { films: [film] = [], end } = filmsAt(words, { films }) ?? {}
    // "Like the second video" speaks of this chat.
    const isNamed = tellingStemsIn(words.slice(0, end)).some(
      (stem) => film && isNameOf([stem], film),
    )
    return isNamed ? edits.find(({ projectId }) => projectId === film?.mediaId) : undefined
  }
  return [...text.matchAll(LIKE)]
    .map(({ 0: like, index }) => editAt(text.slice(index + like.length)))
    .findLast(Boolean)
}

/** What the person has written since the last run */
function writtenIn(messages: Message[]): string {
  const lastRun = messages.findLastIndex(({ parts }) => parts.some(({ type }) => type === 'run'))
  return messages
    .slice(lastRun + 1)
    .flatMap(({ role, parts }) => (role === 'USER' ? parts : []))
    .map((part) => (part.type === 'text' ? part.text : ''))
    .join('\n')
}

type Collaborators = { store: RecordStore; projects: Pick<ProjectShelf, 'allOf'> }

/**
 * The edit that another one follows: one that somebody names, or else the one that it changes, or
 * that was made before it in its chat, as long as no other style is wanted.
 */
export const createModelEdits =
  ({ store, projects }: Collaborators) =>
  ({ userId, messages }: StoredConversation, brief: Brief, [changed]: string[]) => {
    if (brief.goal !== 'EDIT' || brief.level !== 'advanced' || brief.baseProject) return undefined
    const edits = projects
      .allOf(userId)
      .filter(({ type, status }) => type === 'VIDEO_EDIT' && status === 'READY')
      .toSorted((one, other) => (one.createdAt < other.createdAt ? -1 : 1))
    const named = editNamedIn(writtenIn(messages), edits)
    if (named) return { edit: named, isNamed: true }
    const parts = messages.flatMap((message) => message.parts)
    const made = parts.flatMap((part) => (part.type === 'projects' ? part.projectIds : []))
    const edit = edits.findLast(({ projectId }) =>
      changed ? projectId === changed : made.includes(projectId),
    )
    const run = store.table<StoredRun>('runs').get(edit?.originRunId ?? '')
    const isOfStyle = run?.brief.editStyle?.family === brief.editStyle?.family
    return edit && isOfStyle ? { edit, isNamed: false } : undefined
  }
