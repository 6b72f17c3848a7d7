import { useEffect, useEffectEvent } from "react";
import type { MenuCommand } from "../../../services/desktopBridge";
import { isShortcut } from "../../../ui/shortcuts";
import { EDITING_KEYS } from "../editingKeys";

/** Does what the author chooses in the window's menu, as things are when it is chosen. */
export function useMenuCommands(commands: Partial<Record<MenuCommand, () => void>>): void {
  const run = useEffectEvent((command: MenuCommand) => commands[command]?.());
  const names = Object.keys(commands).join(" ");
  useEffect(() => {
    const endings = names.split(" ").map((name) => {
      const command = name as MenuCommand;
      return window.DesktopBridge?.onMenuEvent?.(command, () => run(command));
    });
    return () => {
      for (const end of endings) end?.();
    };
  }, [names]);
  useEffect(() => {
    if (window.DesktopBridge) return;
    // Without a menu of ours the browser would save the page itself.
    const listen = (event: KeyboardEvent) => {
      if (!isShortcut(event, EDITING_KEYS.save)) return;
      event.preventDefault();
      run("save");
    };
    window.addEventListener("keydown", listen);
    return () => window.removeEventListener("keydown", listen);
  }, []);
}
