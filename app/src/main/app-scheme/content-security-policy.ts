import { createHash } from 'node:crypto'

import { MEDIA_SCHEME } from '../../shared/app-origin.ts'
import { type DesktopConfig, serviceOriginsOf } from '../desktop-config.ts'

const PACKAGE_CDN = 'https://cdn.jsdelivr.net'
const FONT_STYLESHEETS = 'https://fonts.googleapis.com'
const FONT_FILES = 'https://fonts.gstatic.com'
const CLOUD_STORAGE = 'https://storage.googleapis.com'
const ANALYTICS_INGESTION = 'https://eu.i.posthog.com'
const ANALYTICS_SCRIPTS = 'https://eu-assets.i.posthog.com'
const YOUTUBE = 'https://www.youtube.com'
const GIF_HOSTS = 'https://*.giphy.com'

/** A tag with any attribute that ends in "src=" counts as one that loads its script. */
const INLINE_SCRIPT = /<script\b(?![^>]*\bsrc=)[^>]*>([\s\S]*?)<\/script>/g

const hashSourcesOf = (document: string): string[] =>
  [...document.matchAll(INLINE_SCRIPT)].map(([, text = '']) => {
    const digest = createHash('sha256').update(text, 'utf8').digest('base64')
    return `'sha256-${digest}'`
  })

export const contentSecurityPolicy = (config: DesktopConfig, document: string): string => {
  const local = `${MEDIA_SCHEME}:`
  const directives: [name: string, ...sources: string[]][] = [
    ['default-src', "'self'"],
    [
      'script-src',
      "'self'",
      "'wasm-unsafe-eval'",
      'blob:',
      PACKAGE_CDN,
      ...hashSourcesOf(document),
    ],
    ['style-src', "'self'", "'unsafe-inline'", FONT_STYLESHEETS],
    ['img-src', "'self'", 'data:', 'blob:', 'https:', local],
    ['media-src', "'self'", 'data:', 'blob:', 'https:', local],
    ['font-src', "'self'", 'data:', FONT_FILES],
    [
      'connect-src',
      "'self'",
      'data:',
      'blob:',
      local,
      ...serviceOriginsOf(config),
      CLOUD_STORAGE,
      ANALYTICS_INGESTION,
      ANALYTICS_SCRIPTS,
      FONT_STYLESHEETS,
      FONT_FILES,
      PACKAGE_CDN,
      YOUTUBE,
      GIF_HOSTS,
    ],
    ['worker-src', "'self'", 'blob:', PACKAGE_CDN],
    ['frame-src', "'none'"],
    ['object-src', "'none'"],
    ['base-uri', "'self'"],
    ['form-action', "'self'"],
  ]
  return directives.map((directive) => directive.join(' ')).join('; ')
}
