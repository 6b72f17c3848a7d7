/*
 * Switches between four tabs and mounts just the chosen one. Live and Heatmap read the session
 * state themselves, while Growth and Insights are handed the profile that is loaded here.
 */
import "./WritingIntelligencePanel.css";
import { useState } from "react";
import { Tabs } from "../../../ui/Tabs";
import { GrowthTab } from "./GrowthTab";
import { HeatmapTab } from "./HeatmapTab";
import { InsightsTab } from "./InsightsTab";
import { LiveTab } from "./LiveTab";
import { useWritingProfile, type WritingAccount } from "./useWritingProfile";

const TABS = [
  { value: "live", label: "Live" },
  { value: "heatmap", label: "Heatmap" },
  { value: "growth", label: "Growth" },
  { value: "insights", label: "Insights" },
] as const;

/** How the author writes: in this session, and over the weeks. */
export function WritingIntelligencePanel(account: WritingAccount) {
  const [tab, setTab] = useState<(typeof TABS)[number]["value"]>("live");
  const isAboutWeeks = tab === "growth" || tab === "insights";
  // The tab's name is passed as the reader, so going from Growth to Insights loads afresh at once.
  // Null on the other two tabs stops the repeated loading, while the hook itself still runs on
  // every render, as React demands.
  const loaded = useWritingProfile(account, isAboutWeeks ? tab : null);
  return (
    <Tabs
      label="Writing Intelligence"
      className="writing-panel"
      tabs={TABS}
      value={tab}
      onChange={setTab}
    >
      {tab === "live" && <LiveTab />}
      {tab === "heatmap" && <HeatmapTab />}
      {tab === "growth" && <GrowthTab {...loaded} />}
      {tab === "insights" && <InsightsTab {...loaded} />}
    </Tabs>
  );
}
