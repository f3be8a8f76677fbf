import { readFileSync } from 'node:fs'

import type { CollectionShelf } from '../collections/collection-shelf.ts'
import type { FolderShelf } from '../collections/folders.ts'
import { type Aspect, DISPLAY_SIZES } from '../projects/clip-document.ts'
import type { ClipMaker } from '../projects/clip-maker.ts'
import type { ProjectShelf } from '../projects/project-shelf.ts'
import { MEDIA_BUCKET, type Storage } from '../storage/storage.ts'
import type { DrawnMedia } from './drawn-media.ts'

type SampleClip = { title: string; startMs: number; endMs: number; score: number }

type SampleVideo = {
  title: string
  fileName: string
  folder: string | null
  colors: string[]
  seconds: number
  sizeBytes: number
  hoursAgo: number
  aspect: Aspect
  clips: SampleClip[]
}

type SampleContent = { folders: string[]; videos: SampleVideo[] }

type Collaborators = {
  folders: FolderShelf
  collections: CollectionShelf
  projects: ProjectShelf
  drawn: DrawnMedia
  clips: ClipMaker
  storage: Storage
}

const CONTENT = JSON.parse(
  readFileSync(new URL('../../content/samples.json', import.meta.url), 'utf8'),
) as SampleContent
const FRAME = { width: 1280, height: 720 }

/** Gives a new account something to look at; its pictures are drawn when they are first seen. */
export function createSampleContent(
  { folders, collections, projects, drawn, clips, storage }: Collaborators,
  now: () => number,
): (userId: string) => Promise<void> {
  const hoursBefore = (hours: number): string => new Date(now() - hours * 3_600_000).toISOString()

  const addVideo = async (userId: string, video: SampleVideo, folderId: string | null) => {
    const { title, colors, aspect, hoursAgo } = video
    const createdAt = hoursBefore(hoursAgo)
    const { fileName, sizeBytes, seconds } = video
    const source = drawn.add(
      { userId, fileName, sizeBytes, contentType: 'video/mp4', createdAt },
      { title, colors, ...FRAME, seconds },
    )
    const { collectionId } = collections.add({
      userId,
      title,
      folderId,
      expectedOutputs: video.clips.length,
      createdAt,
      updatedAt: createdAt,
    })
    for (const [index, clip] of video.clips.entries()) {
      const project = projects.add({ userId, title: clip.title, collectionId })
      const { projectId } = project
      const poster = `${MEDIA_BUCKET}/posters/${userId}/${projectId}/poster.jpg`
      storage.describe(poster, 'image/jpeg', {
        title: clip.title,
        colors,
        width: DISPLAY_SIZES[aspect].width / 2,
        height: DISPLAY_SIZES[aspect].height / 2,
        atSeconds: clip.startMs / 1_000,
      })
      await clips.fill(project, source, { ...clip, aspect }, poster)
      // Lists show the newest first: the best clip is to lead.
      const time = hoursBefore(hoursAgo + index / 3_600)
      const facts = { score: clip.score, originOutput: index }
      projects.change(projectId, { ...facts, createdAt: time, updatedAt: time })
    }
  }

  return async (userId) => {
    const folderIds = new Map(
      CONTENT.folders.map((name) => [name, folders.add(userId, name).folderId]),
    )
    for (const video of CONTENT.videos) {
      await addVideo(userId, video, folderIds.get(video.folder ?? '') ?? null)
    }
  }
}
