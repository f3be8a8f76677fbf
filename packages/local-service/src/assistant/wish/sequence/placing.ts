/** Stands for a clip that is only on its way: what a message brings, as these words of it say */
export const broughtBy = (words: string): string => `?${words.trim()}`
export const wordsBringing = (clip: string): string | undefined =>
  clip.startsWith('?') ? clip.slice(1) : undefined

/** One that an order of clips lists among these, and nothing else of the message brings */
export const comingAlso = (words: string): string => broughtBy(`+ ${words}`)
export const alsoComing = (clip: string): string | undefined =>
  clip.startsWith('?+ ') ? clip.slice('?+ '.length) : undefined

/** All that a message brings: "two more, and put them first" */
export const ALL_BROUGHT = broughtBy('*')

/** Stands for all clips of a film, also for those that a message brings */
export const ofFilm = (film: string): string => `#${film}`
export const filmOf = (clip: string): string | undefined =>
  clip.startsWith('#') ? clip.slice(1) : undefined

/** Where a text wants some clips, by whatever they are known by */
export type Placing =
  /** "First" may be said of one among those that come, "at the top" isn't. */
  | { to: 'first' | 'last'; clips: string[]; isBare?: boolean }
  | { to: 'place'; place: number; clips: string[] }
  | { to: 'before' | 'after' | 'between'; clips: string[]; beside: string[] }
  | { to: 'swapped'; clips: string[] }
  | { to: 'middle' | 'beforeLast'; clips: string[] }
  | { to: 'up' | 'down'; steps: number; clips: string[] }
  | { to: 'turned' | Whole }
  /** One after the other of these groups, or of each film where none is named */
  | { to: 'alternating'; groups: string[][] }

/** An order of all clips */
export type Whole = 'filmed' | 'restored' | 'unmoved' | 'shortFirst' | 'longFirst'
export const isWhole = (is: string): is is Whole =>
  /^(?:filmed|restored|unmoved|shortFirst|longFirst)$/.test(is)
