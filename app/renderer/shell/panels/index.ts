export { PanelResizeHandle } from './panel-resize-handle.tsx'
export * from './workspace-panels.ts'
export {
  useOptionalWorkspacePanels,
  useWorkspacePanels,
  WorkspacePanelsProvider,
} from './workspace-panels-provider.tsx'
