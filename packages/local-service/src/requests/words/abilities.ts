/** What Kavrix knows to do with a video, and what it leaves to the editor. */
export type Ability =
  | 'clip'
  | 'moment'
  | 'teaser'
  | 'summary'
  | 'edit'
  | 'video'
  | 'pause'
  | 'take'
  | 'caption'
  | 'look'
  | 'platform'
  | 'studio'
  | 'extra'
  | 'time'

/** The words that people have for it; those that other languages share are open at their end. */
const WORDS: [Ability, RegExp][] = [
  ['clip', /^(?:(?:video)?clip(?!p)\p{L}*|shorts?|reels?|tiktoks)$/u],
  [
    'moment',
    /^(?:moment\p{L}*|highlights?|parts?|bits?|pieces?|sections?|segments?|scenes?|passages?|stor(?:y|ies)|quotes?|lines?|takeaways?|spots?|stuff|best|(?:any|some|no)thing)$/u,
  ],
  ['teaser', /^(?:teasers?|trailers?|tráiler|bande-annonce)$/],
  [
    'summary',
    /^(?:compilation|supercut|summar(?:y|ies)|recaps?|nutshell|essentials|gist|overview)$/,
  ],
  ['edit', /^(?:edit(?!or)\p{L}*|montage|montaggio|mont[ae]r?)$/u],
  [
    'video',
    /^(?:videos?|vids?|films?|movies?|footage|recordings?|podcasts?|episodes?|streams?|vods?|interviews?|talk|lecture|lesson|class|webinars?|vlogs?|files?|links?|thing|version|content|take|everything|ones)$/,
  ],
  ['pause', /^(?:pauses?|silences?|gaps?|air|ums?|uhs?)$/],
  ['take', /^(?:takes|retakes?|mistakes?|stumbles?|repetitions?|tries|attempts|starts)$/],
  ['caption', /^(?:captions?|captioned|subtitles?|subtitled|subs|text)$/],
  [
    'look',
    /^(?:headlines?|titles?|hooks?|b-?rolls?|cut-?aways?|inserts?|overlays?|formats?|shapes?|styles?|looks?|brand|logo|colou?rs?|graphics|frames?|pictures?|images?|photos?|plan|brief|length|vertical|horizontal|square|upright|landscape|portrait|wide|9:16|\d+:\d|minimal|bold|info|informative|elegant|fun|aesthetic)$/,
  ],
  [
    'platform',
    /^(?:youtube|tiktok|insta(?:gram)?|facebook|linkedin|twitter|twitch|socials?|media|feed)$/,
  ],
  ['time', /^(?:\d+:\d\d|seconds|minutes?|hours?|half|beginning|start|middle|end|ending)$/],
  ['studio', /^(?:sounds?|noise|volume|audio|voice(?:over)?|speed)$/],
  // What Kavrix never adds, "no music" asks for nothing.
  [
    'extra',
    /^(?:music|piano|songs?|soundtrack|effects?|transitions?|filters?|zooms?|emojis?|animations?|intro|outro|watermark|stickers?|fonts?|names?|website|url|handle)$/,
  ],
]

export const abilityOf = (plain: string): Ability | undefined =>
  WORDS.find(([, words]) => words.test(plain))?.[0]

const ORDERS = {
  /** Whatever stands behind these is to be had. */
  make: /^(?:make|redo|remake|recut|create|cut|find|get|give|take|pull|grab|extract|pick|choose|select|turn|convert|build|produce|generate|prepare|look|search|want|need|like|love|prefer|mean|meant|do|use|have|try|keep|leave|add|put|show|include)$/,
  leaveOut:
    /^(?:remove|delete|drop|skip|exclude|omit|lose|avoid|ignore|forget|eliminate|rid|trim|ditch|toss|scrap|axe)$/,
  edit: /^(?:edit|join|merge|combine|tidy|clean|polish)$/,
  split: /^(?:split|chop|slice|divide)$/,
  tighten: /^tighten$/,
  /** These speak of the order of things, or of the work itself. */
  steer: /^(?:mind|start|begin|end|finish|go|let|wait|stop|cancel|change|open|shorten|lengthen)$/,
  frame: /^(?:crop|frame|reframe|resize)$/,
  sumUp: /^(?:sum|summari[sz]e|condense|recap)$/,
}
export type Order = keyof typeof ORDERS

/** What people tell it to do, by the root of their verb. */
export const orderOf = (root: string): Order | undefined =>
  (Object.keys(ORDERS) as Order[]).find((order) => ORDERS[order].test(root))
