namespace Nightlore;

/// <summary>A forum, as a file of the content tells it. Texts are keys of its own table, or of the story's.</summary>
public sealed class LampHiveData
{
    public const string DateFormatType_Natural = "Natural";
    public const string DateFormatType_InternetPosting = "InternetPosting";
    public const string DateFormatType_Custom = "Custom";
    public const string DateFormat_InternetPosting = "yyyy/MM/dd(ddd) HH:mm";

    /// <summary>The table of the forum's own texts.</summary>
    public string? Localization { get; set; }
    public string? Title { get; set; }
    public List<LampHivePostData>? Posts { get; set; }
    public string? DateFormatType { get; set; }

    /// <summary>Whose days of the week dates are written with; none for the player's.</summary>
    public string? DateFormatLocale { get; set; }
    public string? DateFormat { get; set; }

    /// <summary>When the posts were written. What is missing is taken from now.</summary>
    public int? Year { get; set; }
    public int? Month { get; set; }
    public int? Day { get; set; }
    public int? Hour { get; set; }
    public int? Minute { get; set; }
    public int? Second { get; set; }
}

/// <summary>What posts and comments have in common.</summary>
public abstract class LampHiveEntryData
{
    public string? User { get; set; }
    public string? UserIconBGColor { get; set; }
    public string? Message { get; set; }
    public string? Image { get; set; }
    public LampHiveImageLayout? ImageLayout { get; set; }

    /// <summary>How long ago, such as "1h 30m".</summary>
    public string? Time { get; set; }
    public long Likes { get; set; }
    public bool HideLikes { get; set; }

    /// <summary>As it is shown, however many there are to read.</summary>
    public long CommentsAmount { get; set; }
}

public sealed class LampHivePostData : LampHiveEntryData
{
    /// <summary>By which stories open it.</summary>
    public string? Id { get; set; }
    public string? Thread { get; set; }
    public string? Title { get; set; }
    public bool IncludeThreadTitleInComments { get; set; }
    public List<LampHiveCommentData>? Comments { get; set; }
}

public sealed class LampHiveCommentData : LampHiveEntryData
{
    /// <summary>0 answers the post, 1 an answer, and so on.</summary>
    public int Depth { get; set; }

    /// <summary>In seconds: somebody begins to write it while the post is being read. Without a message they never send it.</summary>
    public float After { get; set; }
}

/// <summary>How a picture is cut.</summary>
public sealed class LampHiveImageLayout
{
    /// <summary>Units, or with "%" a part of the height that the whole picture would have.</summary>
    public string? Height { get; set; }

    /// <summary>Which point of the picture stays in view: "0.5, 1" is its upper edge.</summary>
    public string? Pivot { get; set; }
    public string? Fitter { get; set; }
}
