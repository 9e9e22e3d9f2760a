// The console widgets that stand on the component kit.
import { ConfigProvider } from 'antd'
import { createRoot } from 'react-dom/client'

export { ConfigProvider, createRoot }
