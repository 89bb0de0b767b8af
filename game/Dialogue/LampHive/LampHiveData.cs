namespace Nightlore;

/// <summary>A forum's content, read from a file. Texts are keys of the forum's own table or of the story's.</summary>
public sealed class LampHiveData
{
    public const string DateFormatType_Natural = "Natural";
    public const string DateFormatType_InternetPosting = "InternetPosting";
    public const string DateFormatType_Custom = "Custom";
    public const string DateFormat_InternetPosting = "yyyy/MM/dd(ddd) HH:mm";

    /// <summary>Name of the table with the forum's own texts.</summary>
    public string? Localization { get; set; }
    public string? Title { get; set; }
    public List<LampHivePostData>? Posts { get; set; }
    public string? DateFormatType { get; set; }

    /// <summary>Language for the names of weekdays in dates; null for the player's own.</summary>
    public string? DateFormatLocale { get; set; }
    public string? DateFormat { get; set; }

    /// <summary>The forum's present time. Missing parts are those of the real time.</summary>
    public int? Year { get; set; }
    public int? Month { get; set; }
    public int? Day { get; set; }
    public int? Hour { get; set; }
    public int? Minute { get; set; }
    public int? Second { get; set; }
}

/// <summary>The common part of posts and comments.</summary>
public abstract class LampHiveEntryData
{
    public string? User { get; set; }
    public string? UserIconBGColor { get; set; }
    public string? Message { get; set; }
    public string? Image { get; set; }
    public LampHiveImageLayout? ImageLayout { get; set; }

    /// <summary>Age of the post, such as "1h 30m".</summary>
    public string? Time { get; set; }
    public long Likes { get; set; }
    public bool HideLikes { get; set; }

    /// <summary>The shown number of comments; the list may have fewer.</summary>
    public long CommentsAmount { get; set; }
}

public sealed class LampHivePostData : LampHiveEntryData
{
    /// <summary>Name by which stories open the post.</summary>
    public string? Id { get; set; }
    public string? Thread { get; set; }
    public string? Title { get; set; }
    public bool IncludeThreadTitleInComments { get; set; }
    public List<LampHiveCommentData>? Comments { get; set; }
}

public sealed class LampHiveCommentData : LampHiveEntryData
{
    /// <summary>0 for an answer to the post, 1 for an answer to that, and so on.</summary>
    public int Depth { get; set; }

    /// <summary>
    /// Seconds after which the comment appears while the post is read: first as being typed, then with its message. Without a message it is never sent.
    /// </summary>
    public float After { get; set; }
}

/// <summary>How a picture is cropped.</summary>
public sealed class LampHiveImageLayout
{
    /// <summary>Height in units, or with "%" as a part of the whole picture's height.</summary>
    public string? Height { get; set; }

    /// <summary>Point of the picture that stays in view: "0.5, 1" is the middle of its upper edge.</summary>
    public string? Pivot { get; set; }
    public string? Fitter { get; set; }
}
