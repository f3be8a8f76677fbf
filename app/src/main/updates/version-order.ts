const VERSION_PARTS = 3

const numbersOf = (version: string): number[] => {
  const parts = version.split(/[.-]/, VERSION_PARTS)
  return Array.from({ length: VERSION_PARTS }, (_, index) => {
    const digits = /^\d+/.exec(parts[index] ?? '')
    return digits ? Number(digits[0]) : 0
  })
}

/** What follows the third number, such as a pre-release name, plays no part. */
export const isVersionBelow = (version: string, minimum: string): boolean => {
  const limits = numbersOf(minimum)
  for (const [index, number] of numbersOf(version).entries()) {
    const limit = limits[index] ?? 0
    if (number !== limit) return number < limit
  }
  return false
}
