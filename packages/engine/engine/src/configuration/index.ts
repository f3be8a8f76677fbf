export {
  configureEngine,
  type EngineConfiguration,
  engineConfiguration,
  setStaticAssetsBase,
  staticAssetUrl,
} from './engine-configuration.ts'
