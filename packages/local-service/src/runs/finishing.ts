import { readFile } from 'node:fs/promises'

import { titlesIn } from '../choosing/index.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import { aspectOf, HEADLINE, headlineOf, onFrameGrid } from '../projects/clip-document.ts'
import { clipWordsOf } from '../projects/clip-words.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import type { StoredProject } from '../projects/stored-project.ts'
import type { Storage } from '../storage/storage.ts'
import type { ResourceUse, StoredRun } from './stored-run.ts'

/** What runs change in results that exist; each change is a revision. */
export type Finishing = {
  /** Brings the brand's colour and the brief's pictures into a run's results. */
  dress: (run: StoredRun) => Promise<ResourceUse[]>
  /**
   * Whatever was asked for, the headline changes: to the request's quoted words, or else to
   * something that is said. Answers the new one, if there is any.
   */
  retitle: (project: StoredProject, request: string) => Promise<string | undefined>
}

type Clip = { id: string; text?: { value: string; runs?: { style: object }[] } }

/** As much of a document as is changed here. */
type Document = {
  project?: {
    captions?: { activeWord?: object }
    timeline: { layers: { id: string; clips: Clip[] }[] }
  }
  media?: object[]
}

const PICTURE_MS = 2_000

export function createFinishing({
  projects,
  media,
  storage,
}: {
  projects: ProjectShelf
  media: MediaShelf
  storage: Storage
}): Finishing {
  const revise = async (
    project: StoredProject,
    change: (document: Document) => void,
  ): Promise<void> => {
    const object = storage.get(projects.documentPathOf(project, project.headRevision))!
    const document = JSON.parse(await readFile(storage.fileOf(object), 'utf8')) as Document
    change(document)
    await projects.write(project, document)
  }

  const place = (
    document: Document,
    { width, height, durationMs }: StoredProject,
    mediaId: string,
    slot: number,
  ): boolean => {
    const picture = media.get(mediaId)
    const startMs = (slot + 0.5) * PICTURE_MS
    if (picture?.contentKind !== 'IMAGE' || startMs + PICTURE_MS > (durationMs ?? 0)) return false
    const size = { width: picture.width || width, height: picture.height || width }
    const scale = Math.min((0.7 * width) / size.width, (0.4 * height) / size.height)
    const clip = {
      kind: 'image',
      id: `picture-${slot}`,
      startTicks: onFrameGrid(startMs),
      durationTicks: onFrameGrid(PICTURE_MS),
      contentInTicks: 0,
      transform: {
        x: width / 2,
        y: height / 2,
        width: size.width * scale,
        height: size.height * scale,
      },
      image: { assetId: mediaId },
    }
    document.project?.timeline.layers.push({ id: `pictures-${slot}`, clips: [clip] })
    const source = {
      type: 'media-storage',
      contentHash: picture.contentHash ?? mediaId,
      url: `gs://${picture.playback ?? picture.source}`,
    }
    document.media?.push({ id: mediaId, kind: 'image', name: picture.fileName, source })
    return true
  }

  return {
    dress: async ({ userId, projectIds, brief: { resources = [], style } }) => {
      const fill = style?.colors?.find((color) => /^#[\da-f]{6}$/i.test(color))
      const uses: ResourceUse[] = resources.map(({ mediaId }) => ({
        mediaId,
        used: false,
        at: [],
        why: null,
      }))
      if (!fill && uses.length === 0) return []
      for (const project of projects
        .allOf(userId)
        .filter(({ projectId }) => projectIds.includes(projectId))) {
        await revise(project, (document) => {
          if (fill && document.project?.captions) document.project.captions.activeWord = { fill }
          let slot = 0
          for (const use of uses) {
            if (use.used || !place(document, project, use.mediaId, slot)) continue
            Object.assign(use, {
              used: true,
              piece: projectIds.indexOf(project.projectId),
              at: [((slot++ + 0.5) * PICTURE_MS) / 1_000],
            })
          }
        })
      }
      return uses
    },
    retitle: async (project, request) => {
      const [, quoted] = /["“]([^"”]+)["”]/.exec(request) ?? []
      let headline: string | undefined
      await revise(project, (document) => {
        const row = document.project?.timeline.layers.find(({ id }) => id === HEADLINE.layerId)
        const text = row?.clips.find(({ id }) => id === HEADLINE.clipId)?.text
        headline = quoted ?? titlesIn(clipWordsOf(document)).find((title) => title !== text?.value)
        if (headline === undefined) return
        if (!text) return void row?.clips.push(headlineFor(project, headline))
        text.value = headline
        text.runs = text.runs
          ?.slice(0, 1)
          .map(({ style }) => ({ start: 0, end: text.value.length, style }))
      })
      return headline
    },
  }
}

/** For a clip in which nobody speaks, and which has none yet. */
function headlineFor({ width, height, durationMs }: StoredProject, title: string): Clip {
  const whole = { startMs: 0, endMs: durationMs ?? 0 }
  return headlineOf(
    { title, ...whole, aspect: aspectOf({ width, height }) },
    { ...whole, cells: [] },
  )
}
