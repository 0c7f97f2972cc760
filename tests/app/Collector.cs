using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Orrery.App.Tests;

/// <summary>A web server on this machine that keeps what it accepts.</summary>
sealed class Collector : IDisposable
{
    readonly HttpListener listener;
    readonly List<(string path, string body, string signature)> accepted = [];

    /// <param name="answer">The status for each request, by its number from 0.</param>
    public Collector(Func<int, int> answer)
    {
        (listener, host) = Listen();
        _ = Serve(answer);
    }

    // The listener can't choose a free port itself, and the one found for it may be gone a moment later.
    static (HttpListener, string host) Listen()
    {
        while (true)
        {
            using var probe = new TcpListener(IPAddress.Loopback, 0);
            probe.Start();
            string host = $"127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}";
            probe.Stop();
            var listener = new HttpListener { Prefixes = { $"http://{host}/" } };
            try
            {
                listener.Start();
                return (listener, host);
            }
            catch (HttpListenerException) { }
        }
    }

    public string host { get; }
    public int requests { get; private set; }

    public (string path, string body, string signature)[] Accepted
    {
        get
        {
            lock (accepted)
                return [.. accepted];
        }
    }

    public void Dispose() => listener.Close();

    async Task Serve(Func<int, int> answer)
    {
        while (listener.IsListening)
        {
            HttpListenerContext context;
            try
            {
                context = await listener.GetContextAsync().ConfigureAwait(false);
            }
            catch (Exception e) when (e is HttpListenerException or ObjectDisposedException)
            {
                return;
            }
            using var reader = new StreamReader(context.Request.InputStream, Encoding.UTF8);
            string body = await reader.ReadToEndAsync().ConfigureAwait(false);
            context.Response.StatusCode = answer(requests++);
            if (context.Response.StatusCode < 300)
                lock (accepted)
                    accepted.Add(
                        (
                            context.Request.Url!.AbsolutePath,
                            body,
                            context.Request.Headers["Authorization"] ?? context.Request.Headers["Trellic-Access-Key"] ?? ""
                        )
                    );
            context.Response.Close();
        }
    }
}
