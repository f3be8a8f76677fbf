/** What the argument list makes yt-dlp print in front of the lines that are read here. */
export const YT_DLP_PROGRESS_PREFIX = 'kavrix-progress '
/**
 * The blank at the end belongs to each prefix: it parts the prefix from the value and is cut off
 * with it.
 */
export const YT_DLP_POSTPROCESS_PREFIX = 'kavrix-postprocess '
export const YT_DLP_TITLE_PREFIX = 'kavrix-title '
export const YT_DLP_INFO_PREFIX = 'kavrix-info '

/**
 * `parseProgress` yields only `video` and `audio`; the start of a merge arrives as an output line
 * of its own kind.
 */
export type YtDlpProgress = {
  phase: 'video' | 'audio' | 'merge'
  downloadedBytes: number
  totalBytes?: number
  bytesPerSecond?: number
  etaSeconds?: number
}

export type YtDlpOutputLine =
  | { kind: 'progress'; progress: YtDlpProgress }
  | { kind: 'merge' }
  | { kind: 'title'; title: string }
  | { kind: 'finished'; infoJson: string }

/**
 * Must equal the number of fields in the download progress template, which joins them with single
 * blanks.
 */
const PROGRESS_FIELDS = 6
const MISSING_VALUE = 'NA'
/**
 * The postprocessor's name and its status, as the postprocess template prints them.
 */
const MERGE_STARTED = 'Merger started'
const NO_VIDEO_CODEC = 'none'

/**
 * The check for an empty field matters because `Number('')` is 0, which would pass for a real
 * value.
 */
const numberOf = (field: string | undefined): number | undefined => {
  if (!field || field === MISSING_VALUE) return undefined
  const value = Number(field)
  return Number.isFinite(value) ? value : undefined
}

/**
 * `300 NA 400.5 NA NA none` gives phase `audio`, 300 bytes done and the estimate 400.5 as the
 * total. A codec of `NA` counts as video, since only `none` means sound alone.
 */
const parseProgress = (text: string): YtDlpProgress | undefined => {
  const fields = text.trim().split(' ')
  if (fields.length !== PROGRESS_FIELDS) return undefined
  const [downloaded, total, estimate, speed, eta, videoCodec] = fields
  const downloadedBytes = numberOf(downloaded)
  // Without a byte count there is no progress to report, so the whole line is dropped.
  if (downloadedBytes === undefined) return undefined
  return {
    phase: videoCodec === NO_VIDEO_CODEC ? 'audio' : 'video',
    downloadedBytes,
    totalBytes: numberOf(total) ?? numberOf(estimate),
    bytesPerSecond: numberOf(speed),
    etaSeconds: numberOf(eta),
  }
}

/** Nothing for the lines that yt-dlp prints of its own accord. */
export const parseYtDlpOutputLine = (line: string): YtDlpOutputLine | undefined => {
  if (line.startsWith(YT_DLP_PROGRESS_PREFIX)) {
    const progress = parseProgress(line.slice(YT_DLP_PROGRESS_PREFIX.length))
    return progress && { kind: 'progress', progress }
  }
  if (line.startsWith(YT_DLP_POSTPROCESS_PREFIX)) {
    // Trimming also removes the carriage return that ends the postprocess template.
    const step = line.slice(YT_DLP_POSTPROCESS_PREFIX.length).trim()
    return step === MERGE_STARTED ? { kind: 'merge' } : undefined
  }
  if (line.startsWith(YT_DLP_TITLE_PREFIX)) {
    return { kind: 'title', title: line.slice(YT_DLP_TITLE_PREFIX.length).trim() }
  }
  if (line.startsWith(YT_DLP_INFO_PREFIX)) {
    // The JSON stays unparsed here; its shape is what `parseLinkedVideoInfo` reads.
    return { kind: 'finished', infoJson: line.slice(YT_DLP_INFO_PREFIX.length) }
  }
  return undefined
}
