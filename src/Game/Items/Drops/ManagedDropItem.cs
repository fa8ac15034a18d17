namespace Velmoor.Game.Items.Drops;

/// <summary>What the registry knows of a drop.</summary>
internal sealed class ManagedDropItem
{
    /// <summary>In game time.</summary>
    public float SpawnTime { get; } = Time.Now;

    /// <summary>Below 0 it stays for ever.</summary>
    public float LifetimeSeconds { get; set; }
    public bool ProtectFromCapacityCleanup { get; set; }

    public bool HasExpired => LifetimeSeconds >= 0f && Time.Now - SpawnTime >= LifetimeSeconds;
}
