import type { GrammarReading } from '../grammar/grammar-reading.ts'
import { namesBrand } from '../words/brand.ts'
import { looksIn } from '../words/looks.ts'

/** What every result has anyway, or what is never done to one, by the words in which it is wished. */
const GIVEN: Record<string, RegExp> = {
  hook: /^(?!.*\b(?:no|without|not)\b)[^.!?]{0,40}\b(?:hooks?|headlines?|titles?)\b/i,
  captions:
    /^(?!.*\b(?:no|without|not)\b)(?:\W|\b(?:with|and|add|put|has|have|needs?|want|make|also|the|some|on|it|please|pls|english|in)\b)*(?:captions?|captioned|subtitles?|subtitled|subs|text|graphics)(?:\W|\b(?:on|it|please|pls|too|in|english|and|them|the|screen)\b)*$/i,
  extras:
    /\b(?:no|not|without|don't (?:add|put|use))\b[^.!?]{0,60}\b(?:music|effects?|transitions?|filters?|emojis?|stickers?|animations?|watermarks?|zooms?|voice-?overs?|logos?|intros?|outros?)\b/i,
  choice:
    /^(?:\W|\b(?:the|a|an|some|any|with|really|very|most|more|pick|take|give|just|only|keep|leave|your|best|strongest|good|great|nice|lovely|interesting|catchy|engaging|important|relevant|main|highlights?|bits?|parts?|moments?|ones?|clips?|stor(?:y|ies)|stuff|things?|content|scenes?|sections?|points?|first line)\b)+$/i,
  wholeSentences:
    /\bmid[- ]\p{L}+|\bcuts? [^.!?]{0,20}in the middle\b|\b(?:cut|cutting|chop)\b[^.!?]{0,40}\boff\b|\b(?:whole|complete|full|finish\p{L}*) [^.!?]{0,20}\b(?:sentences?|thoughts?|points?|words?|answers?)\b/iu,
  apart:
    /\b(?:separate(?:ly)?|individual(?:ly)?|one by one|on (?:its|their) own|(?:all|each|every one|different) (?:a )?(?:different|others?|ones?|stor(?:y|ies))|different (?:topics?|subjects?|themes?|things?|days?|people))\b/i,
  order: /\b(?:chronological(?:ly)?|(?:in|same) (?:the )?(?:right |same |original |its )?order)\b/i,
  file: /\b(?:mp4|download|files?|hd|1080p?|whatsapp|(?:good|high|best) quality)\b/i,
  time: /\b(?:asap|quickly|soon|urgent(?:ly)?|today|tonight|tomorrow|now|by \p{L}+day|by \d+|by the|ready|in time|this week)\b/iu,
  ownChoice:
    /\b(?:you|your) (?:choose|pick|decide|choice|call)\b|\bup to you\b|\bwhatever\b|\bsurprise me\b|^any(?:thing)?$/i,
  approval: /\b(?:show|let|send|ask) me\b[^.!?]{0,60}\b(?:first|see|check|look|approve|know)\b/i,
  condition:
    /^(?:if|unless|in case) (?:there(?:'s|’s| is| are)? (?:any|some|one|room|space)|possible|needed|necessary|not|so|you can|that works|it fits)/i,
  allowed:
    /\b(?:doesn't|does not|don't|do not|needn't) (?:have to|need|mind|care|matter)|\b(?:is|are|would be) (?:fine|ok(?:ay)?)\b|\bcan (?:stay|be)\b|\boptional\b/i,
  whole:
    /\b(?:don't|do not|without|nothing) (?:cut|cutting|drop|change|remove|lose)\b[^.!?]{0,60}\b(?:any\w*|out)\b|\b(?:as is|as it is|unshortened|uncut)\b/i,
  consent:
    /^(?:\W|\b(?:ok(?:ay)?|yes|start|go|ahead|do|let's|it|that|them|now|then|leave|keep|as|they|are|is)\b)+$/i,
  frame:
    /\b(?:face|speaker|him|her|me|us)\b[^.!?]{0,60}\b(?:frame|view|shot|centred|centered|visible)\b/i,
  purpose: /^(?:to )?(?:show|play|use|post|watch|share) (?:at|in|on|to|for|during)\b/i,
  making:
    /^(?:\W|\b(?:edit(?:ed)?|convert|turn|make|cut|join|merge|combine|put|tidy|clean|up|it|them|all|the|this|my|together|as|in|into|to|one|single|piece|video|file|whole|for|me)\b)+$/i,
  fresh: /^(?:\W|\b(?:fresh|new|brand|other|different|ones?|clips?|moments?)\b)+$/i,
  only: /^(?:only|just|exactly|nothing else|nothing more|that's all)$/i,
}
/** "Change the title", "blur his face in every shot" */
const CHANGING =
  /\b(?:blur\p{L}*|crop|translat\p{L}*|change|revers\p{L}*|fade|backwards|never|flip|mirror|mute|(?:red|blue|green|yellow|white|black|big|huge) \p{L}+)\b/iu
const PAUSES = /^(?!.*\b(?:keep|leave)\b).*\b(?:pauses?|silen\p{L}*|gaps?|dead air|breaks)\b/iu
const UMS = /\b(?:u+m+s?|u+h+s?|e+r+m*s?|filler\p{L}*)\b/iu

const RETAKES = /\b(?:takes|retakes|mistakes?|slips|stumbles?|repetitions?|false starts)\b/i

export const isGiven = (
  wish: string,
  { isPauseless, isRetakeless, isBranded }: GrammarReading,
): boolean => {
  const { aspect, level, family } = looksIn(wish)
  return (
    (aspect ?? level ?? family) !== undefined ||
    GIVEN.whole!.test(wish) ||
    (!CHANGING.test(wish) && Object.values(GIVEN).some((words) => words.test(wish))) ||
    (isPauseless && PAUSES.test(wish) && !UMS.test(wish)) ||
    (isRetakeless && RETAKES.test(wish)) ||
    (isBranded && (/\blogo\b/i.test(wish) || namesBrand(wish)))
  )
}

/** "Can you post them to my channel?" */
const PUBLISHING = /\b(?:post|publish|upload|schedule) (?:it|them|this|these|those|that|all)\b/i

export const isPublishing = (wish: string): boolean => PUBLISHING.test(wish)

/** Clips are short, and some leave the length open. */
const USUAL_LENGTH =
  /\b(?:matter|whatever|as long as (?:it|they)|any length|you (?:choose|decide))\b|^(?:\W|\b(?:nice|and|really|very|quite|pretty|super|kept?|make|it|them|short|max(?:imum)?|quick|brief|snappy|punchy|sweet|bite|sized?|not|nothing|too|long|please|pls)\b)+$/i

export const isUsualLength = (wish: string): boolean => USUAL_LENGTH.test(wish)

/** "Translate the captions" is more than a look. */
export const isOfCaptions = (wish: string): boolean =>
  /\b(?:captions?|subtitles?|subs)\b/i.test(wish) && !/^\W*translate\b/i.test(wish)
