/*
 * Sends HTTP requests to directories through one shared client, in two ways. HttpAt holds the
 * whole answer as text under one time limit, while Download reads a body piece by piece and limits
 * only the silence between pieces. Both turn a timeout into an IOException, so that callers can
 * show its message.
 */
using System.Net;
using System.Net.Http.Headers;
using System.Text;

namespace Vornak.Online;

/// <summary>Asks lobby directories, and whoever keeps lists for them.</summary>
static class DirectoryClient
{
    /// <summary>Whatever a stranger answers, no more of it is read.</summary>
    const int MostBytesOfAnswer = 16 << 20;

    /// <summary>
    /// The timeout covers the whole exchange in HttpAt, but only the wait for headers in Download,
    /// which asks for no more than those. The buffer limit likewise binds HttpAt alone; going over
    /// it raises an HttpRequestException.
    /// </summary>
    static readonly HttpClient http = new(new SocketsHttpHandler { AutomaticDecompression = DecompressionMethods.All }) { Timeout = TimeSpan.FromSeconds(10), MaxResponseContentBufferSize = MostBytesOfAnswer };

    /// <summary>The body of the answer. A refusal or a failure raises an <see cref="IOException"/> that says why.</summary>
    public static async Task<string> HttpAt(string server, HttpMethod method, string path, string? body = null, string? authorization = null)
    {
        if (!Uri.TryCreate(server.TrimEnd('/') + path, UriKind.Absolute, out Uri? address) || address.Scheme is not ("http" or "https"))
            throw new InvalidOperationException("Lobby server must use an HTTP or HTTPS URL.");
        using HttpRequestMessage request = new(method, address);
        request.Headers.Accept.Add(new("application/json"));
        request.Headers.UserAgent.Add(new("VornakMultiplayer", VornakMultiplayerPlugin.PluginVersion));
        // Parse raises a FormatException on a malformed value, and it stands outside the try, so
        // that one reaches the caller unwrapped.
        if (authorization != null) request.Headers.Authorization = AuthenticationHeaderValue.Parse(authorization);
        if (body != null) request.Content = new StringContent(body, Encoding.UTF8, "application/json");
        try
        {
            using HttpResponseMessage response = await http.SendAsync(request);
            string answer = await response.Content.ReadAsStringAsync();
            if (response.IsSuccessStatusCode) return answer;
            string reason = string.IsNullOrWhiteSpace(answer) ? response.ReasonPhrase ?? "" : answer.Trim();
            // SendHeartbeat compares the start of this message, up to "(HTTP 404)", to decide
            // whether to reopen the lobby, and GetDirectoryErrorMessage looks for JSON after it.
            // Change the wording only together with them.
            throw new IOException($"Directory request failed (HTTP {(int)response.StatusCode}): {reason}");
        }
        catch (HttpRequestException error) { throw new IOException($"Directory request failed: {error.Message}", error); }
        catch (OperationCanceledException error) { throw new IOException("Directory request failed: no answer", error); }
    }

    /// <summary>In ten seconds: less is as good as nothing.</summary>
    const int LeastBytesOfFile = 1 << 14;

    /// <summary>A large file, however long it takes, as long as it keeps coming.</summary>
    public static async Task<byte[]> Download(string address, int mostBytes)
    {
        using CancellationTokenSource silence = new(http.Timeout);
        try
        {
            using HttpResponseMessage response = await http.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, silence.Token);
            if (response.StatusCode == HttpStatusCode.NotFound) throw new IOException("This server has none.");
            response.EnsureSuccessStatusCode();
            await using Stream body = await response.Content.ReadAsStreamAsync(silence.Token);
            using MemoryStream file = new();
            byte[] piece = new byte[LeastBytesOfFile];
            // Each read waits for a full piece of 16,384 bytes; only the last may be shorter, and
            // 0 ends the loop. The timer starts anew after every stored piece, so the total time
            // is unbounded.
            for (int read; (read = await body.ReadAtLeastAsync(piece, piece.Length, throwOnEndOfStream: false, silence.Token)) > 0; silence.CancelAfter(http.Timeout))
            {
                // Checked before writing, so the file never outgrows the limit: of 1,048,576
                // bytes, 64 full pieces fit and one byte more raises. An unannounced length is
                // null, which compares as false and leaves the running total to decide.
                if (file.Length + read > mostBytes || response.Content.Headers.ContentLength > mostBytes) throw new InvalidDataException("The answer is too large.");
                file.Write(piece, 0, read);
            }
            return file.ToArray();
        }
        catch (OperationCanceledException error) { throw new IOException("The server does not answer.", error); }
    }
}
