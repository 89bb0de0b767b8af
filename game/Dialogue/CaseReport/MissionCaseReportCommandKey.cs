namespace Nightlore;

/// <summary>`CASE_REPORT Shoes Signatures=Dre Cas` lays the report on the table, `CASE_REPORT Hide` waits for a signature and takes it away.</summary>
public sealed class MissionCaseReportCommandKey : StoryCommandKeyBase
{
    public const string Hide = "Hide";
    public const string Title = "Title";
    public const string Rank = "Rank";
    public const string Status = "Status";
    public const string Investigation = "Investigation";
    public const string Auditor = "Auditor";
    public const string Signatures = "Signatures";

    public override string CommandName => "CASE_REPORT";

    public override string WordsBehind(DialogueCommand command) => "Hide * * * * * * Title= Rank= Status= Investigation= Auditor= Signatures=";
}
