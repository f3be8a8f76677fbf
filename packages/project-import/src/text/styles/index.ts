export { convertTextPaint } from './convert-text-paint.ts'
export type { KeptGroups, TextPaintOptions } from './paint-options.ts'
