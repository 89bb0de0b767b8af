using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Answers one kind of request. Deriving from this is all: the server finds the class by itself. A handler trusts nothing that
/// the game says: it prices and checks again with the shared rules, and throws a <see cref="Refusal"/>.
/// </summary>
public abstract class RequestHandler<REQ, RES> : IRequestHandler
    where REQ : GameRequest
    where RES : GameResponse, new()
{
    Type IRequestHandler.RequestType => typeof(REQ);

    /// <summary>Whether the answer is kept for repetitions. Not needed where doing it twice does no harm.</summary>
    public virtual bool IsRemembered => true;

    public virtual bool NeedsSession(REQ request) => request.RequireValidation();

    /// <summary>Changes need no mention in the answer's side effects: what is stored is told.</summary>
    public abstract RES Answer(REQ request, Call call);

    bool IRequestHandler.NeedsSession(GameRequest request) => NeedsSession((REQ)request);

    GameRequest IRequestHandler.Read(string json) => CommonUtils.Deserialize<REQ>(json) ?? throw new InvalidDataException("There is no request in it.");

    GameResponse IRequestHandler.Answer(GameRequest request, Call call) => Answer((REQ)request, call);

    GameResponse IRequestHandler.CreateResponse() => new RES();
}

internal interface IRequestHandler
{
    Type RequestType { get; }
    bool IsRemembered { get; }
    bool NeedsSession(GameRequest request);
    GameRequest Read(string json);
    GameResponse Answer(GameRequest request, Call call);
    GameResponse CreateResponse();
}
