import { createHash } from 'node:crypto'
import { mkdir, stat } from 'node:fs/promises'
import { basename, join, parse } from 'node:path'

import type { DesktopMediaProcessing } from '@kavrix/desktop-bridge'
import { PARTIAL_ENDING } from '@kavrix/desktop-media'

import { mediaKindOf, mediaMimeTypeOf } from '../mime-types.ts'
import { engineReadyVideo } from './engine-ready-video.ts'
import { fittingFileName } from './file-names.ts'

type Report = (processing: DesktopMediaProcessing) => void

export type ConvertedMedia = {
  /** For each path the one to register: itself, or a converted file that is made once and kept. */
  prepare(paths: readonly string[], report: Report): Promise<string[]>
  /** Whoever asked for the file no longer needs it. */
  stopWaiting(path: string): void
}

type Conversion = {
  path: string
  result: Promise<string>
  /** One for each call that waits. */
  reports: Set<Report>
  control: AbortController
}

const SOURCE_FINGERPRINT_LENGTH = 10

const isVideo = (path: string): boolean => {
  const mimeType = mediaMimeTypeOf(path)
  return mimeType !== undefined && mediaKindOf(mimeType) === 'video'
}

const isRegularFile = (path: string): Promise<boolean> =>
  stat(path).then(
    (found) => found.isFile(),
    () => false,
  )

/** A source that changes, or lies elsewhere, is another source. */
export const convertedFileNameOf = (
  path: string,
  sizeBytes: number,
  modifiedAtMs: number,
): string => {
  const fingerprint = createHash('sha256')
    .update([path, sizeBytes, modifiedAtMs].join('\0'))
    .digest('hex')
    .slice(0, SOURCE_FINGERPRINT_LENGTH)
  const ending = `-${fingerprint}.mp4`
  return fittingFileName(parse(path).name + ending, PARTIAL_ENDING, ending)
}

export const createConvertedMedia = (directory: string): ConvertedMedia => {
  const running = new Map<string, Conversion>()

  /** What nobody waits for goes on while there is nothing else to do: it may be asked for again. */
  const endUnwanted = (): void => {
    for (const { reports, control } of running.values()) if (reports.size === 0) control.abort()
  }

  const convert = (path: string, output: string): Conversion => {
    endUnwanted()
    const reports = new Set<Report>()
    const control = new AbortController()
    const work = async (): Promise<string> => {
      try {
        await mkdir(directory, { recursive: true })
        return await engineReadyVideo({
          input: path,
          output,
          signal: control.signal,
          onTranscodeProgress(fraction) {
            const name = basename(path)
            for (const report of reports) report({ path, name, fraction, stage: 'registering' })
          },
        })
      } finally {
        running.delete(output)
      }
    }
    const conversion = { path, result: work(), reports, control }
    running.set(output, conversion)
    return conversion
  }

  const prepareOne = async (path: string, report: Report): Promise<string> => {
    if (!isVideo(path)) return path
    const found = await stat(path)
    // The registry leaves out folders and pipes; a tool would wait for ever for what a pipe brings.
    if (!found.isFile()) return path
    const { size, mtimeMs } = found
    const output = join(directory, convertedFileNameOf(path, size, mtimeMs))
    if (await isRegularFile(output)) return output
    const current = running.get(output)
    if (current?.control.signal.aborted) {
      await current.result.catch(() => undefined)
      return prepareOne(path, report)
    }
    // Two conversions into one file would spoil it for good.
    const conversion = current ?? convert(path, output)
    conversion.reports.add(report)
    return conversion.result
  }

  return {
    async prepare(paths, report) {
      const prepared: string[] = []
      for (const path of paths) prepared.push(await prepareOne(path, report))
      return prepared
    },
    stopWaiting(path) {
      for (const conversion of running.values()) {
        const [report] = conversion.path === path ? conversion.reports : []
        if (report) conversion.reports.delete(report)
      }
    },
  }
}
