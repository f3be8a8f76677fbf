const EXPORT_EXTENSION = '.mp4'
const DEFAULT_DOWNLOAD_NAME = 'video.mp4'

const CHARACTERS_WINDOWS_REFUSES = /[<>:"|?*\p{Cc}]/gu

export const withExportExtension = (name: string): string =>
  name.toLowerCase().endsWith(EXPORT_EXTENSION) ? name : `${name}${EXPORT_EXTENSION}`

/** The name without what one of the supported systems would refuse in it. */
export const portableFileName = (name: string): string =>
  name
    .replace(CHARACTERS_WINDOWS_REFUSES, '')
    .replace(/[. ]+$/, '')
    .trim() || DEFAULT_DOWNLOAD_NAME
