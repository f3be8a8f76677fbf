/**
 * Holds the schemes and hosts of the application's own addresses. Media and upload copies share a
 * scheme and differ in the host alone.
 */
export const APP_SCHEME = 'app'
export const APP_HOST = 'kavrix'
export const APP_ORIGIN = `${APP_SCHEME}://${APP_HOST}`

export const MEDIA_SCHEME = 'kvmedia'
export const MEDIA_HOST = 'media'
export const UPLOAD_COPY_HOST = 'upload-copy'

export const DEEP_LINK_SCHEME = 'kavrix'

export const mediaUrlOf = (hash: string): string => `${MEDIA_SCHEME}://${MEDIA_HOST}/${hash}`

export const uploadCopyUrlOf = (hash: string): string =>
  `${MEDIA_SCHEME}://${UPLOAD_COPY_HOST}/${hash}`
