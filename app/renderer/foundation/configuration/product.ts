/*
 * Builds addresses on the configured CDN, with exactly one slash where base and path meet.
 */
import { getAppConfig } from './app-config.ts'

export const PRODUCT_NAME = 'Kavrix'

function joinUrlPath(base: string, path: string): string {
  return `${base.replace(/\/+$/, '')}/${path.replace(/^\/+/, '')}`
}

export function cdnUrlOf(path: string): string {
  return joinUrlPath(getAppConfig().CDN_BASE_URL, path)
}
