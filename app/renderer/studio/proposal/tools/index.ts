export { CheckVerdictText } from './setup-checklist.tsx'
export { StudioToolsDrawer, StudioToolsRail, type ToolsProps } from './studio-tool-panel.tsx'
export { StudioToolTabs } from './studio-tool-tabs.tsx'
export { STUDIO_TOOL_ORDER, STUDIO_TOOLS, type StudioTool } from './studio-tools.ts'
