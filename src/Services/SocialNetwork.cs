namespace Velmoor.Services;

/// <summary>The social network that the game greets at start. A desktop has none, and nothing leaves the machine.</summary>
public sealed class SocialNetwork
{
    public bool IsInitialized { get; private set; }

    public void Initialize(Action onInitialized)
    {
        IsInitialized = true;
        onInitialized();
    }

    public void ReportActivation()
    {
        // nobody to tell
    }
}
