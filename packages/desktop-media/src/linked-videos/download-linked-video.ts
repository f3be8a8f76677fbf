/*
 * Runs yt-dlp once for a link and turns the lines it prints into progress, a title and the details
 * of the finished file. Lines of stdout and stderr go through the same reader, which keeps the
 * latest byte count and the final JSON for use after it. That JSON is parsed only once the process
 * has ended with exit code 0.
 */
import { UnexpectedToolOutputError } from '../processes/process-errors.ts'
import { runProcess } from '../processes/run-process.ts'
import type { ToolPaths } from '../resolve-binaries.ts'
import { parseLinkedVideoInfo } from './linked-video-info.ts'
import type { DownloadedLinkedVideo } from './linked-video-info.ts'
import { buildYtDlpDownloadArgs } from './yt-dlp-download-args.ts'
import { classifyYtDlpFailure } from './yt-dlp-failure.ts'
import { parseYtDlpOutputLine } from './yt-dlp-output-line.ts'
import type { YtDlpProgress } from './yt-dlp-output-line.ts'

export type LinkedVideoRequest = {
  url: string
  outputFolder: string
  binaries: Pick<ToolPaths, 'ytDlp' | 'ffmpeg'>
  cookiesFile?: string
  onProgress?: (progress: YtDlpProgress) => void
  onTitle?: (title: string) => void
  signal?: AbortSignal
}

export const downloadLinkedVideo = async (
  request: LinkedVideoRequest,
): Promise<DownloadedLinkedVideo> => {
  const { url, outputFolder, binaries, cookiesFile, onProgress, onTitle, signal } = request
  // A merge line brings no byte count, so the last one seen is repeated: after progress at 5000
  // bytes, the merge reports 5000 too.
  let downloadedBytes = 0
  let infoJson: string | undefined

  const readLine = (text: string): void => {
    const line = parseYtDlpOutputLine(text)
    if (line?.kind === 'progress') {
      downloadedBytes = line.progress.downloadedBytes
      onProgress?.(line.progress)
    } else if (line?.kind === 'merge') {
      onProgress?.({ phase: 'merge', downloadedBytes })
    } else if (line?.kind === 'title') {
      if (line.title !== '') onTitle?.(line.title)
    } else if (line?.kind === 'finished') {
      // Only kept here, since yt-dlp may still fail after printing it; a later line of this kind
      // replaces an earlier one.
      infoJson = line.infoJson
    }
  }

  const { exitCode, stderr } = await runProcess({
    command: binaries.ytDlp,
    args: buildYtDlpDownloadArgs({ url, outputFolder, ffmpeg: binaries.ffmpeg, cookiesFile }),
    signal,
    onStdoutLine: readLine,
    onStderrLine: readLine,
  })
  // Checked before the JSON, so that a failed run is classified by its stderr and not reported as
  // missing output.
  if (exitCode !== 0) throw classifyYtDlpFailure(exitCode, stderr)
  if (infoJson === undefined) {
    const cause = new Error('yt-dlp never reported the downloaded file')
    throw new UnexpectedToolOutputError('yt-dlp', cause)
  }
  return parseLinkedVideoInfo(infoJson)
}
