export { loadFontFile } from './font-files.ts'
export { fontOriginOf } from './font-style.ts'
export { installLottieTextPatch } from './text-patch.ts'
