/*
 * Serves the page's requests about media files: picking, marking, registering, recording, looking
 * up and preparing uploads. New files take one path: convertedMedia.prepare makes them playable
 * and reports progress to the asking window, then the registry takes the result. Dropped files
 * need two calls, since the page first exchanges them for marks and later registers by mark.
 * Failures for lack of disk space are also explained in a dialog, because the page can't know the
 * reason.
 */
import { basename } from 'node:path'

import {
  DESKTOP_MEDIA_KINDS,
  type DesktopMediaFile,
  type DesktopMediaKind,
  type DesktopMediaProcessing,
} from '@kavrix/desktop-bridge'
import { type FileFilter, PageFile, type WindowContents } from '@kavrix/desktop-shell'
import { z } from 'zod'

import { IPC_CHANNELS } from '../../shared/ipc-channels.ts'
import type { ConvertedMedia, MediaLibrary, Recordings } from '../media-library/index.ts'
import { mediaExtensionsOf } from '../mime-types.ts'
import type { IpcContext } from './ipc-context.ts'
import { unreadableFilesNotice } from './left-out-files-notice.ts'
import { NO_ARGUMENTS } from './trusted-handling.ts'

/**
 * Bounds what one request can set off; a page with more files has to split them over several
 * calls.
 */
const MAX_FILES_PER_CALL = 500

const kindSchema = z.enum(DESKTOP_MEDIA_KINDS)
const hashSchema = z.string().regex(/^[0-9a-f]{32}$/)
/**
 * Lookups accept any length from 32 to 64 digits, while hashSchema insists on 32.
 */
const contentHashSchema = z.string().regex(/^[0-9a-f]{32,64}$/)
const markSchema = z.uuid()
/**
 * The name starts with a word character and holds no separator, so it can neither leave the folder
 * nor be a dot file: "take.1.webm" passes, "../take.webm" doesn't. Unknown keys are refused as
 * well.
 */
const recordingPieceSchema = z.strictObject({
  id: z.uuid(),
  name: z.string().regex(/^\w[\w.-]{0,127}\.(wav|webm|mp4)$/),
  position: z.int().min(0),
  isLast: z.boolean(),
})

/**
 * Kinds may share an extension, and the Set keeps one of each. With mp4 and mov the filter is
 * labelled "MP4, MOV".
 */
const filterOf = (kinds: readonly DesktopMediaKind[]): FileFilter => {
  const extensions = [...new Set(kinds.flatMap(mediaExtensionsOf))]
  return { name: extensions.join(', ').toUpperCase(), extensions }
}

const reportProcessingTo =
  (contents: WindowContents) =>
  (processing: DesktopMediaProcessing): void => {
    // The window may close while its files are still being prepared.
    if (!contents.isDestroyed()) contents.send(IPC_CHANNELS.mediaProcessing, processing)
  }

export const registerMediaIpc = (
  { handleTrusted, application, dialogs, explainFullDisk }: IpcContext,
  { registry, markedFiles, uploadSources }: Omit<MediaLibrary, 'uploadCopies'>,
  convertedMedia: ConvertedMedia,
  recordings: Recordings,
): void => {
  const registerEngineReady = async (
    paths: readonly string[],
    contents: WindowContents,
  ): Promise<DesktopMediaFile[]> =>
    registry.register(await convertedMedia.prepare(paths, reportProcessingTo(contents)))

  const markedPathOf = async (mark: string): Promise<string> => {
    const path = await markedFiles.pathOf(mark)
    if (path === undefined) throw new Error('No file has this mark')
    return path
  }

  const registerMarked = async (
    marks: readonly string[],
    contents: WindowContents,
  ): Promise<DesktopMediaFile[]> => {
    const paths = await Promise.all(marks.map(markedPathOf))
    const report = reportProcessingTo(contents)
    const prepared = await convertedMedia.prepare(paths, (processing) => {
      if (processing.stage !== 'registering') return
      // Progress names a path, and paths and marks share their order, so the index leads back to
      // the mark: with two files, progress for the second carries marks[1]. Two marks of one path
      // both report under the first.
      report({ ...processing, mark: marks[paths.indexOf(processing.path)] })
    })
    const files = await registry.register(prepared)
    // Comes last, so that a call that failed earlier can be repeated with the same marks.
    await markedFiles.forgetSoon(marks)
    return files
  }

  // Adds the full-disk dialog to a failure without hiding it: the error is thrown on, so the
  // page's request still rejects.
  const orExplained = async <Answer>(
    contents: WindowContents,
    work: Promise<Answer>,
  ): Promise<Answer> => {
    try {
      return await work
    } catch (error) {
      explainFullDisk(contents, error)
      throw error
    }
  }

  /** The page never learns what was picked, so it can neither split the call nor name a bad file. */
  const registerReadable = async (
    paths: readonly string[],
    contents: WindowContents,
  ): Promise<DesktopMediaFile[]> => {
    const files: DesktopMediaFile[] = []
    const reasons = new Map<string, unknown>()
    // One file at a time, so that a failure belongs to a known path and doesn't stop the rest.
    for (const path of paths) {
      try {
        const registered = await registerEngineReady([path], contents)
        const sourceName = basename(path)
        // A changed path means that a converted file was registered, whose name the person may not
        // recognise; the picked file's name goes along with it.
        files.push(
          ...registered.map((file) => (file.path === path ? file : { ...file, sourceName })),
        )
      } catch (error) {
        console.error(`Could not add ${path}`, error)
        reasons.set(path, error)
      }
    }
    const leftOut = [...reasons.keys()]
    // The reasons are joined, so one failure for lack of space explains the whole pick and a
    // second dialog is avoided.
    const isExplained = explainFullDisk(contents, [...reasons.values()].join('\n'), leftOut)
    if (leftOut.length > 0 && !isExplained) {
      void dialogs.ask(contents, unreadableFilesNotice(leftOut, application.locale))
    }
    return files
  }

  handleTrusted(
    IPC_CHANNELS.mediaPick,
    z.tuple([z.array(kindSchema).min(1)]),
    async ([kinds], { contents }) => {
      const options = { filters: [filterOf(kinds)], allowsSeveral: true }
      return registerReadable(await dialogs.openFiles(contents, options), contents)
    },
  )
  handleTrusted(
    IPC_CHANNELS.mediaMark,
    z.tuple([z.array(z.instanceof(PageFile)).max(MAX_FILES_PER_CALL)]),
    ([files]) => markedFiles.mark(files.map(({ path }) => path)),
  )
  handleTrusted(
    IPC_CHANNELS.mediaRegister,
    z.tuple([z.array(markSchema).max(MAX_FILES_PER_CALL)]),
    ([marks], { contents }) => orExplained(contents, registerMarked(marks, contents)),
  )
  handleTrusted(IPC_CHANNELS.mediaStopWaiting, z.tuple([markSchema]), async ([mark]) => {
    const path = await markedFiles.pathOf(mark)
    // A mark without a path is passed over, since there is nothing left to stop waiting for.
    if (path !== undefined) convertedMedia.stopWaiting(path)
  })
  handleTrusted(
    IPC_CHANNELS.mediaSaveRecording,
    z.tuple([recordingPieceSchema, z.instanceof(Uint8Array)]),
    async ([piece, bytes], { contents }) => {
      const path = await orExplained(contents, recordings.write(piece, bytes))
      // The recording has a path only once its last piece is written; until then the answer is an
      // empty list.
      return path ? orExplained(contents, registerEngineReady([path], contents)) : []
    },
  )
  handleTrusted(IPC_CHANNELS.mediaLocate, z.tuple([contentHashSchema]), ([hash]) =>
    registry.locate(hash),
  )
  handleTrusted(IPC_CHANNELS.mediaOriginOfUploadCopy, z.tuple([contentHashSchema]), ([hash]) =>
    registry.originOfUploadCopy(hash),
  )
  handleTrusted(IPC_CHANNELS.mediaList, NO_ARGUMENTS, () => registry.list())
  handleTrusted(IPC_CHANNELS.mediaForget, z.tuple([hashSchema]), ([hash]) => registry.forget(hash))
  handleTrusted(
    IPC_CHANNELS.mediaUploadSource,
    z.tuple([hashSchema]),
    async ([hash], { contents }) => {
      const source = await uploadSources.uploadSource(hash, reportProcessingTo(contents))
      // This failure arrives as a value and not as a rejection, so orExplained wouldn't notice it.
      if (source.kind === 'failed') explainFullDisk(contents, source.failure.message)
      return source
    },
  )
  handleTrusted(IPC_CHANNELS.mediaCancelUploadSource, z.tuple([hashSchema]), ([hash]) =>
    uploadSources.cancel(hash),
  )
}
