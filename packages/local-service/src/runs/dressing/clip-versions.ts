import { readFile, writeFile } from 'node:fs/promises'

import { type Display, type EditorDocument, readEditorDocument } from '@kavrix/editor-document'

import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import { DOCUMENT_BUCKET, type Storage } from '../../storage/storage.ts'
import { headlineTextIn } from './headline-writing.ts'

/** A clip as the assistant would make it, and as it is by the wishes and the hand of its owner */
export type Versions = { made: EditorDocument; own: EditorDocument }

export const areInOneShape = (...clips: [EditorDocument, EditorDocument]): boolean => {
  const [one, other] = clips.map(({ project }) => project.display) as [Display, Display]
  return one.width === other.width && one.height === other.height
}

type Collaborators = { projects: Pick<ProjectShelf, 'allOf' | 'documentPathOf'>; storage: Storage }

/** Tells what is somebody's own in a clip, also once that has passed into the one in its place. */
export function createClipVersions({ projects, storage }: Collaborators) {
  const plainPathOf = ({ userId, projectId }: StoredProject): string =>
    `${DOCUMENT_BUCKET}/projects/${userId}/${projectId}/plain.json`

  const read = async (path: string): Promise<EditorDocument> =>
    readEditorDocument(JSON.parse(await readFile(storage.fileOf(storage.get(path)!), 'utf8')))

  return {
    headlineOf: async (userId: string, projectId: string): Promise<string | undefined> => {
      const project = projects.allOf(userId).find((each) => each.projectId === projectId)
      const path = project && projects.documentPathOf(project, project.headRevision)
      return path && storage.get(path) ? headlineTextIn(await read(path)) : undefined
    },
    /** Nothing of a clip that is as it was first made */
    of: async (userId: string, projectId: string): Promise<Versions | undefined> => {
      const project = projects.allOf(userId).find((each) => each.projectId === projectId)
      if (!project) return undefined
      const [first, head] = [1, project.headRevision].map((revision) =>
        projects.documentPathOf(project, revision),
      ) as [string, string]
      const plain = storage.get(plainPathOf(project)) ? plainPathOf(project) : first
      return plain === head ? undefined : { made: await read(plain), own: await read(head) }
    },
    /** For a clip that is first made with what was somebody's own in another one */
    keepPlain: async (project: StoredProject, document: EditorDocument): Promise<void> => {
      const text = JSON.stringify(document)
      await storage.create(plainPathOf(project), 'application/json', (file) =>
        writeFile(file, text),
      )
    },
  }
}

export type ClipVersions = ReturnType<typeof createClipVersions>
