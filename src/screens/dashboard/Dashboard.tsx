import "./Dashboard.css";
import { memo } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import type { Account } from "../../services/records/userProfile";
import { ActivityPanel } from "./ActivityPanel";
import { GoalsPanel } from "./GoalsPanel";
import { UsagePanel } from "./UsagePanel";
import { Refreshes } from "./useLoad";
import { WritingIntelligenceSummaryPanel } from "./WritingIntelligenceSummaryPanel";

interface DashboardProps extends Account {
  books: readonly BookRecord[];
  refreshes: number;
  /** Where the shelf can't be had, the panels that ask the same service could only say so again. */
  hasService: boolean;
}

/** The column beside the books. Each panel loads for itself when it appears, and with every refresh. */
export const Dashboard = memo(function Dashboard(props: DashboardProps) {
  const { token, userEmail, books, refreshes, hasService } = props;
  return (
    <Refreshes value={refreshes}>
      <aside className="dashboard">
        {hasService && (
          <>
            <GoalsPanel token={token} userEmail={userEmail} books={books} />
            <ActivityPanel token={token} userEmail={userEmail} />
            <WritingIntelligenceSummaryPanel token={token} userEmail={userEmail} />
          </>
        )}
        <UsagePanel />
      </aside>
    </Refreshes>
  );
});
