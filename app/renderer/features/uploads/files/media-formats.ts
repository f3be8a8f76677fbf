/**
 * Decides which files are accepted, from tables that pair content types with file extensions. The
 * accept strings for file inputs, the labels and the checks are all derived from these tables, so
 * a format added to one reaches whatever is built from it. A check goes by the type that the
 * platform gives, and by the extension only where that type tells nothing.
 */
type Format = { types: readonly string[]; extensions: readonly string[] }
type NamedFile = Pick<File, 'name' | 'type'>

/**
 * Separate the entries by single spaces: a doubled one would add an empty extension, and that
 * would match files that have none.
 */
const format = (types: string, extensions: string): Format => ({
  types: types.split(' '),
  extensions: extensions.split(' '),
})

/**
 * The first extension in a row is the one that labelOf shows, so 'mov qt' appears as MOV.
 */
const VIDEO_TYPES = [
  format('video/mp4', 'mp4'),
  format('video/x-m4v', 'm4v'),
  format('video/quicktime', 'mov qt'),
  format('video/x-matroska video/matroska', 'mkv'),
  format('video/webm', 'webm'),
  format('video/x-msvideo video/avi video/msvideo', 'avi'),
  format('video/x-ms-wmv video/x-ms-asf', 'wmv asf'),
  format('video/x-flv', 'flv'),
  format('video/mpeg', 'mpg mpeg m2v'),
  format('video/mp2t', 'ts'),
  format('video/vnd.dlna.mpeg-tts video/mp2t', 'm2ts mts'),
  format('video/3gpp video/3gpp2', '3gp 3g2'),
  format('application/mxf', 'mxf'),
  format('video/ogg', 'ogv'),
  format('video/x-ms-vob video/dvd', 'vob'),
]

const MEDIA_TYPES = [
  ...VIDEO_TYPES,
  format('audio/mpeg audio/mp3', 'mp3'),
  format('audio/mp4 audio/x-m4a', 'm4a'),
  format('audio/aac audio/x-aac audio/aacp', 'aac'),
  format('audio/wav audio/x-wav audio/wave audio/vnd.wave', 'wav'),
  format('audio/aiff audio/x-aiff', 'aif aiff'),
  format('audio/flac audio/x-flac', 'flac'),
  format('audio/ogg', 'ogg oga'),
  format('audio/opus', 'opus'),
  format('audio/webm', 'weba'),
  format('audio/ac3 audio/vnd.dolby.dd-raw', 'ac3'),
]

const STILL_IMAGE_TYPES = [
  format('image/png', 'png'),
  format('image/jpeg', 'jpg jpeg'),
  format('image/webp', 'webp'),
]
const IMAGE_TYPES = [...STILL_IMAGE_TYPES, format('image/gif', 'gif')]
const DOCUMENT_TYPES = [format('image/svg+xml', 'svg'), format('application/pdf', 'pdf')]
/**
 * AVIF and BMP stand in this table alone, so a check accepts them only if it uses this one.
 */
const VISUAL_TYPES = [
  ...VIDEO_TYPES,
  ...IMAGE_TYPES,
  format('image/avif', 'avif'),
  format('image/bmp image/x-ms-bmp', 'bmp'),
]

const UNKNOWN_CONTENT_TYPE = 'application/octet-stream'

/** Types that say nothing of the content. Chromium on Linux gives the last two to .ts and .asf. */
const UNTELLING_TYPES = new Set([
  '',
  UNKNOWN_CONTENT_TYPE,
  'text/vnd.trolltech.linguist',
  'application/vnd.ms-asf',
])

/**
 * Rows may share a type, as ts and m2ts share video/mp2t; the set names it once. The extensions
 * are added for files whose type the platform does not know.
 */
function acceptOf(formats: readonly Format[]): string {
  const types = new Set(formats.flatMap((row) => row.types))
  const extensions = formats.flatMap((row) => row.extensions.map((extension) => `.${extension}`))
  return [...types, ...extensions].join(',')
}

const labelOf = (formats: readonly Format[]): string =>
  formats.map(({ extensions }) => extensions[0]!.toUpperCase()).join(', ')

/**
 * Parameters and capitals would keep a type from matching the tables: 'Video/MP4; codecs=avc1'
 * becomes 'video/mp4'.
 */
const bareTypeOf = (file: NamedFile): string => file.type.split(';')[0]!.trim().toLowerCase()

function isOneOf(formats: readonly Format[], file: NamedFile): boolean {
  const type = bareTypeOf(file)
  // A type that tells something decides alone: 'a.mp4' of type 'video/x-unknown' is refused
  // despite its extension.
  if (!UNTELLING_TYPES.has(type)) return formats.some(({ types }) => types.includes(type))
  // The dot is needed: 'clip.MOV' gives 'mov', but a file called just 'mp4' gives an empty string,
  // which no row contains.
  const extension = /\.([^.]*)$/.exec(file.name)?.[1]?.toLowerCase() ?? ''
  return formats.some(({ extensions }) => extensions.includes(extension))
}

export const MEDIA_ACCEPT = acceptOf(MEDIA_TYPES)
export const VIDEO_ACCEPT = acceptOf(VIDEO_TYPES)
export const VISUAL_MEDIA_ACCEPT = acceptOf(VISUAL_TYPES)
export const RESOURCE_ACCEPT = [MEDIA_TYPES, STILL_IMAGE_TYPES, DOCUMENT_TYPES]
  .map(acceptOf)
  .join(',')
export const MEDIA_FORMATS_LABEL = labelOf(MEDIA_TYPES)
export const VIDEO_FORMATS_LABEL = labelOf(VIDEO_TYPES)

export const isAcceptedMediaFile = (file: NamedFile): boolean => isOneOf(MEDIA_TYPES, file)
export const isAcceptedVideoFile = (file: NamedFile): boolean => isOneOf(VIDEO_TYPES, file)
export const isVisualMediaFile = (file: NamedFile): boolean => isOneOf(VISUAL_TYPES, file)

export const isAcceptedImageOrMediaFile = (file: NamedFile): boolean =>
  isOneOf(IMAGE_TYPES, file) || isAcceptedMediaFile(file)

/**
 * The widest check. The last test is there for AVIF and BMP, which the two before it do not
 * accept.
 */
export const isAcceptedResourceFile = (file: NamedFile): boolean =>
  isOneOf(DOCUMENT_TYPES, file) || isAcceptedImageOrMediaFile(file) || isVisualMediaFile(file)

/** Whether a video element is worth trying on the file. */
export const isVideoFile = ({ name, type }: NamedFile): boolean =>
  type.startsWith('video/') || /\.(mov|mp4|m4v|hevc|3gp|webm)($|\?)/i.test(name)

/** The type that the service is told; where the platform's says nothing, the name decides there. */
export const contentTypeOf = (file: NamedFile): string =>
  UNTELLING_TYPES.has(bareTypeOf(file)) ? UNKNOWN_CONTENT_TYPE : file.type
