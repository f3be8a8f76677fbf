export { PanelResizeHandle, type PanelResizeHandleProps } from './panel-resize-handle.tsx'
export * from './workspace-panels.ts'
export {
  useOptionalWorkspacePanels,
  useWorkspacePanels,
  WorkspacePanelsProvider,
  type WorkspacePanelsValue,
} from './workspace-panels-provider.tsx'
