/*
 * Composes the text of one script from the packer, the bridge and functions turned into their
 * source. The packer runs first and fills `packing`, which `connectPage` needs; the transport it
 * returns is handed to all that follows.
 */
import { packerScript } from './admitPages.ts'
import { teachManners } from './page/linksDropsRightClick.ts'
import { drawMenu } from './page/drawMenu.ts'
import { stayOnDocument } from './page/blockNavigation.ts'
import { connectPage } from './page/connectPage.ts'
import { BRIDGE_PATH, EMPTY_PAGE, ORIGIN } from './serveWindow.ts'

/** What runs in every frame of ours before the frame's first script. */
export function pageScript(options: { vouchName: string; filesName: string; hidden: boolean; bridge: string }): string {
  // `JSON.stringify` turns each value into a literal of the script, in the order of
  // `connectPage`'s parameters after the packer: `linux` becomes `"linux"`.
  const settings = [process.platform, options.vouchName, BRIDGE_PATH].map((value) => JSON.stringify(value))
  return `if (location.origin === ${JSON.stringify(ORIGIN)} && location.href !== ${JSON.stringify(EMPTY_PAGE)}) (() => {
const packing = {};
((exports, module) => { ${packerScript}
})(packing, {});
const transport = (${connectPage})(new packing.Packr({ structuredClone: true }), ${settings.join(', ')});
(${options.bridge})(transport);
if (transport.mainFrame) (${stayOnDocument})(transport);
${options.hidden ? '' : `if (transport.mainFrame) (${drawMenu})(transport);`}
${options.hidden ? '' : `if (transport.mainFrame) (${teachManners})(transport, ${JSON.stringify(options.filesName)});`}
})()`
}
