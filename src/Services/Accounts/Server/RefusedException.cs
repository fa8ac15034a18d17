namespace Velmoor.Services.Accounts.Server;

/// <summary>The reason to refuse a request, in the protocol's words. Thrown inside a transaction, it also undoes it.</summary>
internal sealed class RefusedException(string reason) : Exception(reason);
