/*
 * Runs a minimal Kestrel server within the bench's own process, with a single handler and no
 * routing. StartAsync returns it when it already listens; Address and Body serve the caller from
 * then on.
 */
using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;

namespace Nightlore.Bench;

/// <summary>A server that gives the same answer to every request. It shows what the connection alone costs.</summary>
internal sealed class BareServer : IAsyncDisposable
{
    private readonly WebApplication application;

    private BareServer(WebApplication application) => this.application = application;

    public byte[] Body { get; set; } = [];
    /// <summary>
    /// Can be read only after the start, when the real port is known.
    /// </summary>
    public string Address => application.Urls.First() + "/";

    public static async Task<BareServer> StartAsync()
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        // Port 0 lets the system choose a free one.
        builder.WebHost.UseKestrelCore().ConfigureKestrel(static x => x.Listen(IPAddress.Loopback, 0));
        var server = new BareServer(builder.Build());
        server.application.Run(server.AnswerAsync);
        await server.application.StartAsync();
        return server;
    }

    public async ValueTask DisposeAsync() => await application.DisposeAsync();

    private async Task AnswerAsync(HttpContext http)
    {
        // Reads the request to its end, so that sending it is part of the cost.
        await http.Request.Body.CopyToAsync(Stream.Null);
        http.Response.ContentLength = Body.Length;
        await http.Response.Body.WriteAsync(Body);
    }
}
