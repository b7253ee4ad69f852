/*
 * Builds the React page under window/ for Chrome 120, with assets kept as files.
 */
import react from '@vitejs/plugin-react'
import { defineConfig } from 'vite'

export default defineConfig({
  root: 'window',
  base: '/',
  plugins: [react()],
  build: { target: 'chrome120', chunkSizeWarningLimit: 3000, assetsInlineLimit: 0 },
})
