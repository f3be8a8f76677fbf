import {
  YT_DLP_INFO_PREFIX,
  YT_DLP_POSTPROCESS_PREFIX,
  YT_DLP_PROGRESS_PREFIX,
  YT_DLP_TITLE_PREFIX,
} from './yt-dlp-output-line.ts'

/** H.264 in MP4 with M4A sound comes first: the editor engine can take it without converting. */
const ENGINE_FRIENDLY_FORMAT = 'bv*[ext=mp4][vcodec^=avc1]+ba[ext=m4a]/b[ext=mp4]/bv*+ba/b'

const PROGRESS_FIELDS = [
  '%(progress.downloaded_bytes)s',
  '%(progress.total_bytes)s',
  '%(progress.total_bytes_estimate)s',
  '%(progress.speed)s',
  '%(progress.eta)s',
  '%(info.vcodec)s',
]

const DOWNLOAD_PROGRESS_TEMPLATE = `download:${YT_DLP_PROGRESS_PREFIX}${PROGRESS_FIELDS.join(' ')}`
/** yt-dlp leaves out the line end here, and takes no line feed in a template. */
const POSTPROCESS_FIELDS = '%(progress.postprocessor)s %(progress.status)s\r'
const POSTPROCESS_PROGRESS_TEMPLATE = `postprocess:${YT_DLP_POSTPROCESS_PREFIX}${POSTPROCESS_FIELDS}`

export const buildYtDlpDownloadArgs = (request: {
  url: string
  outputFolder: string
  ffmpeg: string
  cookiesFile?: string
}): string[] => [
  // People who use yt-dlp themselves have it keep only the sound, or fetch no video twice.
  '--ignore-config',
  '-f',
  ENGINE_FRIENDLY_FORMAT,
  '--merge-output-format',
  'mp4',
  '--ffmpeg-location',
  request.ffmpeg,
  '--no-playlist',
  // A link that names nothing but a playlist would bring all of it.
  '--playlist-items',
  '1',
  '--newline',
  '--progress',
  '--progress-template',
  DOWNLOAD_PROGRESS_TEMPLATE,
  '--progress-template',
  POSTPROCESS_PROGRESS_TEMPLATE,
  '--print',
  `before_dl:${YT_DLP_TITLE_PREFIX}%(title)s`,
  '--print',
  `after_move:${YT_DLP_INFO_PREFIX}%()j`,
  '--paths',
  request.outputFolder,
  '-o',
  '%(id)s.%(ext)s',
  ...(request.cookiesFile ? ['--cookies', request.cookiesFile] : []),
  '--',
  request.url,
]
