namespace Velmoor.Services.Embedded;

/// <summary>A hosted service answered inside the process. It speaks the same protocol as the real one.</summary>
public interface IEmbeddedService
{
    /// <summary>Whether requests to this path (<c>/v1/accounts:signUp</c>) are for this service.</summary>
    bool Answers(string path);

    /// <summary>Answers at once, on the caller's thread. What it keeps goes into the store in one transaction.</summary>
    HttpResponseMessage Answer(HttpRequestMessage request, byte[] body);
}
