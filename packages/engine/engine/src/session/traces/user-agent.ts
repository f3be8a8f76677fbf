/**
 * Names the browser, system and device class behind a user agent. Client hints win where they are
 * present, and ordered pattern tables read the user agent text otherwise. Tablets that pose as a
 * Mac are recognised by their touch points, for both the system and the device class.
 */
type Brand = { brand: string; version: string }

export type ClientHints = {
  brands?: Brand[]
  mobile?: boolean
  platform?: string
  architecture?: string
  model?: string
  platformVersion?: string
  fullVersionList?: Brand[]
}

export type Agent = { userAgent: string; maxTouchPoints: number; hints?: ClientHints }

type Product = { name: string; version?: string }

type Rules = readonly (readonly [name: string, pattern: RegExp])[]

/**
 * The first match wins, so order matters: Edge and Opera also carry a Chrome token, and Chrome
 * carries a Safari one.
 */
const BROWSERS: Rules = [
  ['Edge', /Edg(?:A|iOS)?\/([\d.]+)/],
  ['Opera', /OPR\/([\d.]+)/],
  ['Samsung Internet', /SamsungBrowser\/([\d.]+)/],
  ['Firefox', /(?:Firefox|FxiOS)\/([\d.]+)/],
  ['Chrome', /(?:Chrome|CriOS)\/([\d.]+)/],
  ['Safari', /Version\/([\d.]+).*Safari/],
]

/**
 * iOS must precede macOS because iPhones say "like Mac OS X", and Android must precede Linux,
 * which its user agents also mention.
 */
const SYSTEMS: Rules = [
  ['iOS', /(?:iPhone|iPad|iPod).*? OS ([\d_]+)/],
  ['Android', /Android ?([\d.]+)?/],
  ['Windows', /Windows NT ([\d.]+)/],
  ['Chrome OS', /CrOS \S+ ([\d.]+)/],
  ['macOS', /Mac OS X ?([\d_.]+)?/],
  ['Linux', /Linux/],
]

/** Browsers list a made-up brand so that nobody relies on the list's order. */
const DECOY_BRAND = /not.?a.?brand/i

const productOf = (rules: Rules, userAgent: string): Product => {
  for (const [name, pattern] of rules) {
    const match = pattern.exec(userAgent)
    // An unmatched version group leaves `version` out altogether; a matched `17_2` becomes `17.2`.
    if (match) return { name, ...(match[1] && { version: match[1].replaceAll('_', '.') }) }
  }
  return { name: 'unknown' }
}

const isDisguisedTablet = ({ userAgent, maxTouchPoints }: Agent): boolean =>
  userAgent.includes('Macintosh') && maxTouchPoints > 1

export const browserOf = ({ userAgent, hints }: Agent): Product => {
  const brands = hints?.fullVersionList?.filter(({ brand }) => !DECOY_BRAND.test(brand)) ?? []
  // Prefers a brand other than Chromium, which is named only when nothing else is left.
  const own = brands.find(({ brand }) => brand !== 'Chromium') ?? brands[0]
  if (!own) return productOf(BROWSERS, userAgent)
  return { name: own.brand.replace(/^(?:Google|Microsoft) /, ''), version: own.version }
}

export const systemOf = (agent: Agent): Product => {
  if (isDisguisedTablet(agent)) return { name: 'iPadOS' }
  const { platform: name, platformVersion: version = '' } = agent.hints ?? {}
  if (!name) return productOf(SYSTEMS, agent.userAgent)
  // Windows 11 reports a platform version of 13 or more, so `15.0` gives 11. A missing version
  // parses to NaN, fails the comparison and gives 10.
  if (name === 'Windows') return { name, version: Number.parseInt(version) >= 13 ? '11' : '10' }
  return { name, ...(version && { version }) }
}

export const deviceOf = (agent: Agent) => {
  const { userAgent, hints } = agent
  // Android without a later "Mobile" counts as a tablet.
  const isTablet = /iPad|Tablet|Android(?!.*Mobile)/.test(userAgent) || isDisguisedTablet(agent)
  const isMobile = hints ? hints.mobile : /Mobi|iPhone|iPod|Android/.test(userAgent)
  const smallClass = isMobile ? 'mobile' : 'desktop'
  return {
    class: isTablet ? 'tablet' : smallClass,
    model: hints?.model || undefined,
    arch: hints?.architecture,
  }
}
