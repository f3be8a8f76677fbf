export { renderPollOptions } from './render-queries.ts'
export * from './render-settings.ts'
export * from './render-view.ts'
export { useLatestRender } from './use-latest-render.ts'
export {
  type ExportOrder,
  type MayUseCopies,
  type SendUsedFiles,
  whenRendered,
} from './when-rendered.ts'
