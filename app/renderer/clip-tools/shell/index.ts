/** The frame around the tools: rail and panel on a wide window, bar and sheet on a phone. */

export { ToolContent } from './tool-content.tsx'
export { ToolPanelHeader } from './tool-panel-header.tsx'
export { ToolTabBar } from './tool-tab-bar.tsx'
export { ToolsSheet } from './tools-sheet.tsx'
