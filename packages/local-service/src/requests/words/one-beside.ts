import { isOnlyMood } from './moods.ts'

const NUMBER = String.raw`(?:\d+|two|three|four|five|six|seven|eight)`
/** "2 funny ones and the dog", "two sad ones plus the one where he cries" */
const BESIDE = new RegExp(
  String.raw`(\b${NUMBER} (?:really |very )?(\p{L}+) (?:ones|clips|bits|moments),? (?:and|plus|& |\+ )\s*)the (?!rest\b|others?\b)(?:one (?=about|with|where|of|on))?`,
  'iu',
)

/** The number that is said of a kind counts only those: whatever is named behind them is one more. */
export const withOneBeside = (text: string): string =>
  text.replace(BESIDE, (all, before: string, kind: string) => {
    if (!isOnlyMood(`${kind} ones`)) return all
    return `${before}one ${all.endsWith('one ') ? '' : 'about the '}`
  })
