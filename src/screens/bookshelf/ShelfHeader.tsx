/*
 * Renders the bar above the shelf: a heading, who is signed in, and a row of buttons. It keeps no
 * state: clicks go straight to the callbacks of the parent, and the changing labels follow from
 * the flags that are passed in. While `isLoading` is set, Upload, New and Refresh are disabled,
 * whereas the panel toggle, Settings and Log out keep working.
 */
import { Plus, Upload } from "lucide-react";
import type { UserProfile } from "../../services/records/userProfile";
import { Button } from "../../ui/Button";
import { SteadyText } from "../../ui/SteadyText";
import { Tooltip } from "../../ui/Tooltip";

interface ShelfHeaderProps {
  user: UserProfile;
  isLoading: boolean;
  hasPanels: boolean;
  onUpload: () => void;
  onNew: () => void;
  onRefresh: () => void;
  onTogglePanels: () => void;
  onOpenSettings: () => void;
  onLogout: () => void;
}

/**
 * The rest pattern gathers the callbacks under `on`. A prop that is added to the interface but not
 * named here ends up in `on` too.
 */
export const ShelfHeader = ({ user, isLoading, hasPanels, ...on }: ShelfHeaderProps) => (
  <header>
    <div>
      <h1>Quillet</h1>
      <small>Signed in as {user.email ?? user.name}</small>
    </div>
    <Tooltip content="Upload a .docx or .txt manuscript from disk">
      <Button disabled={isLoading} onClick={on.onUpload}>
        <Upload size={16} aria-hidden="true" />
        Upload
      </Button>
    </Tooltip>
    <Button variant="filled" disabled={isLoading} onClick={on.onNew}>
      <Plus size={16} aria-hidden="true" />
      New
    </Button>
    <Button
      variant="ghost"
      className="bookshelf__refresh"
      disabled={isLoading}
      onClick={on.onRefresh}
    >
      <SteadyText longest="Refreshing…">{isLoading ? "Refreshing…" : "Refresh"}</SteadyText>
    </Button>
    <Tooltip content="Toggle dashboard panels">
      <Button variant="ghost" onClick={on.onTogglePanels}>
        {hasPanels ? "Hide panels" : "Show panels"}
      </Button>
    </Tooltip>
    <Tooltip content="Preferences">
      <Button variant="ghost" onClick={on.onOpenSettings}>
        Settings
      </Button>
    </Tooltip>
    <Button variant="ghost" onClick={on.onLogout}>
      Log out
    </Button>
  </header>
);
