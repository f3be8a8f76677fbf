const ASKED = String.raw`^(?:(?:and|so|but|ok|okay|hi|hey|hm+|um|oh|just)\b[\s,]*)*(?:how|what|which|do|does|would|will|is|are|(?:can|could) you (?:tell|say))\b`
const COST = new RegExp(
  String.raw`${ASKED}.*\b(?:costs?|charges?|prices?|pay|expensive|cheaper|credits)\b|` +
    String.raw`^(?:can|could|may|how (?:can|do)) (?:i|we) (?:get|have) .*\b(?:refund|money back)\b|` +
    String.raw`\bhow much (?:is|are|would|will|for|do|does)\b|` +
    String.raw`^(?:(?:and|the)\s+)*(?:prices?|costs?) (?:for|of)\b.*\?`,
  'i',
)
/** "What does he say about the price?" */
const ABOUT_COST =
  /\b(?:about|on|where|when|why) (?:\S+ ){0,4}(?:prices?|costs?|charges?|pay|expensive|cheaper|credits)\b/i

/** Whether somebody wants to know what the work costs, and nothing made. */
export const asksForPrice = (text: string): boolean => COST.test(text) && !ABOUT_COST.test(text)
