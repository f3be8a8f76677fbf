/*
 * Names the image files of the colour tables and recognizes the placeholder image, both in its
 * present place and under the older address from the configuration.
 */
import { engineConfiguration, staticAssetUrl } from '../configuration/index.ts'

/** Colour look-up tables in the catalogue's folder "luts": 8 by 8 tiles of 64 by 64 pixels. */
export const LUT_FILES = {
  NONE: '00_Identity.png',
  TEAL_ORANGE: '01_Teal_Orange.png',
  WARM_GOLDEN: '02_Warm_Golden.png',
  MOODY_DARK: '03_Moody_Dark.png',
  FILM_KODAK: '04_Film_Kodak.png',
  CLEAN_BRIGHT: '05_Clean_Bright.png',
  CYBERPUNK: '06_Cyberpunk.png',
  BLEACH_BYPASS: '07_Bleach_Bypass.png',
  SUNSET: '08_Sunset.png',
  ARCTIC_BLUE: '09_Arctic_Blue.png',
  FOREST_GREEN: '10_Forest_Green.png',
  BW_NOIR: '11_BW_Noir.png',
  STUDIO_LIGHT: '12_studio_light.png',
} as const

export type LutId = keyof typeof LUT_FILES

/**
 * Worked out at each call, because the base of the static assets can be set while the program
 * runs.
 */
export const placeholderImageUrl = (): string => staticAssetUrl('images/placeholder.png')

/**
 * The whole address is compared, so one with an added query does not match.
 */
export const isPlaceholderImage = (url: string): boolean =>
  url === placeholderImageUrl() || url === engineConfiguration.legacyPlaceholderUrl
