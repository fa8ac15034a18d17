using Velmoor.Services.Content;

namespace Velmoor.Game.Levels.Regions;

/// <summary>A loaded area template. It is kept for as long as the area made from it stands.</summary>
public sealed class AreaTemplateLease(string address, Template template, ContentLoad load) : IDisposable
{
    public string Address => address;
    public Template Template => template;
    public bool IsValid => load.IsValid;

    public void Dispose()
    {
        if (IsValid)
            load.Release();
    }
}
