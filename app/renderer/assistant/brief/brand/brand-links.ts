/**
 * Turns typed text into https links and derives the site, host and label to show for them. The
 * describing functions expect what brandLinkOf returns but also cope with a link that does not
 * parse.
 */
const VIDEO_SITES = [
  ['youtube.com', 'YouTube'],
  ['youtu.be', 'YouTube'],
  ['tiktok.com', 'TikTok'],
  ['instagram.com', 'Instagram'],
  ['vimeo.com', 'Vimeo'],
] as const

/** The first word of a text as an https link, when it names a host. */
export function brandLinkOf(text: string): string | null {
  const [word = ''] = text.trim().split(/\s/)
  const link = `https://${word.replace(/^https?:\/\//i, '')}`
  return URL.parse(link)?.hostname.includes('.') ? link : null
}

export function brandLinkSiteOf(link: string): string | null {
  // The dot in front of both names makes the match start at a whole label: .m.youtube.com ends
  // with .youtube.com, but .notvimeo.com does not end with .vimeo.com.
  const host = `.${URL.parse(link)?.hostname}`
  return VIDEO_SITES.find(([domain]) => host.endsWith(`.${domain}`))?.[1] ?? null
}

export const linkHostOf = (link: string): string =>
  URL.parse(link)?.host.replace(/^www\./, '') || link

export function brandLinkLabelOf(link: string): string {
  const path = URL.parse(link)?.pathname ?? '/'
  return linkHostOf(link) + (path === '/' ? '' : path)
}
