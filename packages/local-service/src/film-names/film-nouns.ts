/** What people call the films that they bring */
export const FILM_NOUN =
  '(?:videos?|films?|movies?|footage|recordings?|takes?|shots?|files?|episodes?|lessons?|lectures?|sessions?|talks?|speech(?:es)?|interviews?|webinars?|concerts?|gigs?|games?|match(?:es)?|class(?:es)?|courses?|meetings?|streams?|acts?|levels?|chapters?|customers?|clients?|guests?|speakers?|couples?|propert(?:y|ies))'

/** What people call the short results that are made of them */
export const CLIP_NOUN = '(?:clips?|shorts?|reels?|teasers?)'
