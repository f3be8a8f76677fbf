/**
 * Makes UUIDs that sort by millisecond, since the time fills the first 12 hex digits ahead of
 * version, variant and random bits, and file-friendly release names.
 */
export const uuidV7 = (now = Date.now()): string => {
  const bytes = crypto.getRandomValues(new Uint8Array(10))
  bytes[0] = (bytes[0]! & 0x0f) | 0x70
  bytes[2] = (bytes[2]! & 0x3f) | 0x80
  const random = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  const digits = now.toString(16).padStart(12, '0') + random
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/**
 * 'v1 beta' becomes 'v1-beta', and an empty name 'unknown'.
 */
export const traceReleaseName = (release = ''): string =>
  release.replace(/[^\w.-]/g, '-').slice(0, 64) || 'unknown'
