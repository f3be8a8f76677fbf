const BRAND =
  /(?<!\babout )\b(?:our|my|the|use|in|with|your|company|corporate) (?:own )?(?:brand(?:ing|s)?|house style|corporate (?:identity|design|colou?rs?))\b(?! (?:new|story|manager|launch))|\b(?:un)?branded\b|\bon[- ]brand\b|\bcompany(?:'s)? colou?rs?\b|\bbrand (?:colou?rs?|fonts?|kit|style|look|guidelines?)\b/i

/** Whether somebody wants the look of their brand, which is asked for as their logo is. */
export const namesBrand = (text: string): boolean => BRAND.test(text)
