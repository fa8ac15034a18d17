namespace Velmoor.Services.Embedded;

/// <summary>The file holds what this program can't read, and would spoil.</summary>
public sealed class NewerFileException(string file) : IOException(
    $"{file} was written by a newer version of the game. Start that one, or put back a copy from before it.");
