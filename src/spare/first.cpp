// Keeps the room buildable until its first piece is in.
