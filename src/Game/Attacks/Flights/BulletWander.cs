namespace Velmoor.Game.Attacks.Flights;

/// <summary>Has no motion of its own: it goes where its template's other components, or its owner, take it.</summary>
public sealed class BulletWander : Bullet;
