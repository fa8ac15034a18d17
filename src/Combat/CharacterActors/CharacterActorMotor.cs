namespace QV.CharacterActors;

/// <summary>Moves a character by the rules of the framework.</summary>
public class CharacterActorMotor(ICharacterActorHost host) : CharacterActorMovementsBase(host);
