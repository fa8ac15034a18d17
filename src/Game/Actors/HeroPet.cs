namespace Velmoor.Game.Actors;

/// <summary>A hero whom nobody steers.</summary>
public sealed class HeroPet : HeroBase;
